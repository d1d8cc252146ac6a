import type { Brain } from '@api/records'
import { onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { brainErrorCode, brainFormValidation } from '@/server-state/brain/brainErrors'
import { useCreateBrainMutation, useUpdateBrainMutation } from '@/server-state/brain/brainMutations'
import { useBrainQuery } from '@/server-state/brain/brainQueries'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useFormDraft } from '@/session/form-drafts/useFormDraft'
import { errorText } from '@/ui/errors/errorText'
import { useForm } from '@/ui/form/useForm'
import { announce } from '@/ui/status/announce'
import { useHapticToast } from '@/ui/toast/useHapticToast'

interface BrainFormOptions {
  /** The Brain being edited. Undefined: create one. */
  brain?: Brain
  onSaved: (brain: Brain) => void
  onUnchanged: () => void
}

export const LONGEST_NAME = 80
export const LONGEST_DESCRIPTION = 1000

export function useBrainForm({ brain, onSaved, onUnchanged }: BrainFormOptions) {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { toast } = useHapticToast()
  const create = useCreateBrainMutation()
  const update = useUpdateBrainMutation()
  let isShown = true
  onScopeDispose(() => {
    isShown = false
  })

  /** Until the record has been read, the one that the form was opened with. */
  const fields = (saved = brain) => ({ name: saved?.name ?? '', description: saved?.description ?? '' })
  const tooLong = (length: number) => translate('max-length-is-length', { length })
  const draft = useFormDraft({
    form: `brain:${brain?.id ?? 'new'}`,
    fields,
    query: brain && useBrainQuery(brain.id),
  })
  const form = useForm({
    initial: () => fields(),
    values: draft.values,
    rules: {
      name(name) {
        if (!name.trim()) return translate('brain-name-required')
        if (name.trim().length > LONGEST_NAME) return tooLong(LONGEST_NAME)
      },
      description: (text) => (text.length > LONGEST_DESCRIPTION ? tooLong(LONGEST_DESCRIPTION) : undefined),
    },
  })

  async function change({ id: brainId, workspaceId }: Brain) {
    const saved = await draft.save(({ name, description }) => {
      const data = {
        ...(name !== undefined && { name: name.trim() }),
        ...(description !== undefined && { description: description.trim() || null }),
      }
      return update.mutateAsync({ brainId, workspaceId, data })
    })
    if (!saved) return onUnchanged()
    announce(translate('brain-saved'))
    onSaved(saved)
  }

  async function make({ name, description }: typeof draft.values) {
    const workspaceId = currentWorkspaceId.value
    if (!workspaceId) return
    const about = description.trim()
    const made = await draft.save(() =>
      create.mutateAsync({ workspaceId, name: name.trim(), ...(about && { description: about }) }),
    )
    if (made) onSaved(made)
  }

  /** Shows a toast if no field caused the error, or if the dialog is closed. */
  function showFailure(error: unknown) {
    const code = isShown ? brainErrorCode(error) : null
    if (code === 'BRAIN_NAME_ALREADY_EXISTS')
      return form.setError('name', translate('brain-name-already-exists'))
    if (code === 'BRAIN_NAME_INVALID') return form.setError('name', tooLong(LONGEST_NAME))
    if (code === 'BRAIN_DESCRIPTION_INVALID')
      return form.setError('description', tooLong(LONGEST_DESCRIPTION))

    const faults = code === 'INVALID_INPUTS' ? brainFormValidation(error) : []
    const ours = faults.filter(({ property }) => property === 'name' || property === 'description')
    for (const { property, message } of ours) form.setError(property as 'name' | 'description', message)
    if (!ours.length) void toast.error(errorText(error))
  }

  const save = () => form.submit((values) => (brain ? change(brain) : make(values)).catch(showFailure))

  return { form, draft, save }
}
