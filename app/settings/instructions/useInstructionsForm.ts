import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import {
  normalizeInstructions,
  useCustomInstructionsQuery,
  useUpdateCustomInstructionsMutation,
} from '@/server-state/account/customInstructions'
import { useFormDraft } from '@/session/form-drafts/useFormDraft'
import { reportOutcome } from '@/ui/toast/reportOutcome'

export function useInstructionsForm() {
  const query = useCustomInstructionsQuery()
  const { mutateAsync: update } = useUpdateCustomInstructionsMutation()
  const draft = useFormDraft({ form: 'instructions', fields: normalizeInstructions, query })
  const { values, saved, changes, isSaving } = draft
  /** The trait that is being typed. */
  const { values: typed } = useFormDraft({ form: 'instructions-trait', fields: () => ({ trait: '' }) })
  const isChanged = computed(
    () => Object.keys(changes.value).length > 0 || withTrait(values.traits, typed.trait) !== values.traits,
  )

  /** A suggestion may complete what is being typed. Anything else that stands in the field stays. */
  function addTrait(text: string) {
    values.traits = withTrait(values.traits, text)
    const begun = typed.trait.trim().toLowerCase()
    if (text.trim().toLowerCase().startsWith(begun)) typed.trait = ''
  }

  async function save() {
    if (isSaving.value) return
    addTrait(typed.trait)
    if (!isChanged.value) return
    const done = values.active
      ? 'custom-instructions-updated-successfully'
      : 'custom-instructions-saved-inactive'
    await reportOutcome(draft.save(update), translate(done))
  }

  return {
    query,
    draft,
    typed,
    isChanged,
    addTrait,
    save,
    async setActive(active: boolean) {
      values.active = active
      await save()
      // After a failure, the assistant still does as before.
      values.active = saved.value.active
    },
    cancel() {
      draft.forget()
      typed.trait = ''
    },
  }
}

/** The same list when the text is blank or already in it, whatever its case. */
function withTrait(traits: string[], text: string): string[] {
  const trait = text.trim()
  const isKnown = traits.some((other) => other.toLowerCase() === trait.toLowerCase())
  return trait && !isKnown ? [...traits, trait] : traits
}
