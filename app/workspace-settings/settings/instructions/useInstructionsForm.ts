import type { CustomInstructions } from '@api/records'
import { computed, ref } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import {
  useCustomInstructionsQuery,
  useUpdateCustomInstructionsMutation,
} from '@/server-state/account/customInstructions'
import { reportOutcome } from '@/ui/toast/reportOutcome'
import { useFormDraft } from '../../form-drafts/useFormDraft'
import { type InstructionEdits, normalizeInstructions, unsavedEdits, withTrait } from './instructionEdits'

/** The stored instructions with the person's edits laid over them, so a record that arrives loses none. */
export function useInstructionsForm() {
  const query = useCustomInstructionsQuery()
  const { mutateAsync: update, isPending: isSaving } = useUpdateCustomInstructionsMutation()
  const edits = useFormDraft<InstructionEdits>('instructions', {})
  const pendingTrait = ref('')

  const stored = computed(() => normalizeInstructions(query.data.value))
  const working = computed(() => ({ ...stored.value, ...edits.value }))
  const isChanged = computed(() => {
    const traits = withTrait(working.value.traits, pendingTrait.value)
    return Object.keys(unsavedEdits({ ...edits.value, traits }, stored.value)).length > 0
  })

  function edit(changes: InstructionEdits) {
    const all = { ...edits.value, ...changes }
    // During a save, going back to the old value is an edit of the record that is about to arrive.
    edits.value = isSaving.value ? all : unsavedEdits(all, stored.value)
  }

  function addTrait(text: string) {
    edit({ traits: withTrait(working.value.traits, text) })
    pendingTrait.value = ''
  }

  async function save() {
    if (isSaving.value) return
    addTrait(pendingTrait.value)
    if (!isChanged.value) return
    const sent: CustomInstructions = working.value
    if (await reportOutcome(update(sent), translate('custom-instructions-updated-successfully')))
      edits.value = unsavedEdits(edits.value, sent)
  }

  return {
    query,
    stored,
    working,
    pendingTrait,
    isChanged,
    isSaving,
    edit,
    addTrait,
    save,
    setActive(active: boolean) {
      edit({ active })
      return save()
    },
    cancel() {
      edits.value = {}
      pendingTrait.value = ''
    },
  }
}
