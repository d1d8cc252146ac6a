import { useEventListener } from '@vueuse/core'
import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import {
  normalizeInstructions,
  useCustomInstructionsQuery,
  useUpdateCustomInstructionsMutation,
} from '@/server-state/account/customInstructions'
import { formDraftKey } from '@/session/form-drafts/startFormDrafts'
import { useFormDraft } from '@/session/form-drafts/useFormDraft'
import { useAuthState } from '@/session/state/useAuthState'
import { reportOutcome } from '@/ui/toast/reportOutcome'
import { type InstructionEdits, unsavedEdits, withTrait } from './instructionEdits'

const FORM = 'instructions'

/** Merges edits into the stored instructions, so that a refetch doesn't overwrite them. */
export function useInstructionsForm() {
  const query = useCustomInstructionsQuery()
  const { mutateAsync: update, isPending: isSaving } = useUpdateCustomInstructionsMutation()
  const edits = useFormDraft<InstructionEdits>(FORM, {})
  const typed = useFormDraft(`${FORM}-trait`, { trait: '' })
  const pendingTrait = computed({
    get: () => typed.value.trait,
    set(trait) {
      typed.value = { trait }
    },
  })
  const { uid } = useAuthState()

  // Another window has saved the edits, so the record has changed.
  useEventListener('storage', ({ key, newValue }) => {
    if (key === formDraftKey(uid.value, FORM) && newValue === null) void query.refetch()
  })

  const stored = computed(() => normalizeInstructions(query.data.value))
  const working = computed(() => ({ ...stored.value, ...edits.value }))
  const isChanged = computed(() => {
    const traits = withTrait(working.value.traits, pendingTrait.value)
    return Object.keys(unsavedEdits({ ...edits.value, traits }, stored.value)).length > 0
  })

  function edit(changes: InstructionEdits) {
    const all = { ...edits.value, ...changes }
    // During a save, the old value counts as an edit too.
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
    const sent = working.value
    const done = sent.active
      ? 'custom-instructions-updated-successfully'
      : 'custom-instructions-saved-inactive'
    if (await reportOutcome(update(edits.value), translate(done)))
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
