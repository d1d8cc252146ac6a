import type { Brain } from '@api/records'
import { computed, onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useDeleteBrainMutation } from '@/server-state/brain/brainMutations'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'

/** Deletes the open Brain. `onDeleted` isn't called if the user has navigated away. */
export function useBrainDeletion(brainId: string, onDeleted: () => void) {
  const { toast } = useHapticToast()
  const { mutateAsync, isPending, isSuccess } = useDeleteBrainMutation()
  let isShown = true
  onScopeDispose(() => {
    isShown = false
  })

  async function deleteBrain({ workspaceId, name }: Pick<Brain, 'workspaceId' | 'name'>) {
    if (isPending.value) return
    try {
      await mutateAsync({ brainId, workspaceId, name })
      void toast.success(translate('brain-deleted'))
      if (isShown) onDeleted()
    } catch (error) {
      void toast.error(errorText(error))
    }
  }

  return {
    deleteBrain,
    isDeleting: isPending,
    isOwnDeletion: computed(() => isPending.value || isSuccess.value),
  }
}
