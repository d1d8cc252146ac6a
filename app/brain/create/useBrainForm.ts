import type { Brain } from '@api/records'
import { onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { brainErrorCode, brainFormValidation } from '@/server-state/brain/brainErrors'
import { useCreateBrainMutation, useUpdateBrainMutation } from '@/server-state/brain/brainMutations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { keepTypedValues } from '@/session/form-drafts/useFormDraft'
import { errorText } from '@/ui/errors/errorText'
import { useForm } from '@/ui/form/useForm'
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

  const tooLong = (length: number) => translate('max-length-is-length', { length })
  const form = useForm({
    initial: () => ({ name: brain?.name ?? '', description: brain?.description ?? '' }),
    rules: {
      name(name) {
        if (!name.trim()) return translate('brain-name-required')
        if (name.trim().length > LONGEST_NAME) return tooLong(LONGEST_NAME)
      },
      description: (text) => (text.length > LONGEST_DESCRIPTION ? tooLong(LONGEST_DESCRIPTION) : undefined),
    },
  })

  const forget = keepTypedValues(`brain:${brain?.id ?? 'new'}`, form.values)
  function finish(saved: Brain) {
    forget()
    onSaved(saved)
  }

  async function send(name: string, description: string | null) {
    if (brain) {
      const data = {
        ...(name !== brain.name && { name }),
        ...(description !== (brain.description || null) && { description }),
      }
      if (!Object.keys(data).length) return onUnchanged()
      return finish(await update.mutateAsync({ brainId: brain.id, workspaceId: brain.workspaceId, data }))
    }
    const workspaceId = currentWorkspaceId.value
    if (workspaceId)
      finish(await create.mutateAsync({ workspaceId, name, ...(description && { description }) }))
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

  const save = () =>
    form.submit(({ name, description }) => send(name.trim(), description.trim() || null).catch(showFailure))

  return { form, save, forget }
}
