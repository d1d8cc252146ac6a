import type { Workspace } from '@api/records'
import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { useAuthState } from '@/session/state/useAuthState'

/** All false while the user or the workspace is unknown. */
export function useWorkspacePermissions(workspace: MaybeRefOrGetter<Workspace | null | undefined>) {
  const { uid } = useAuthState()
  const isOwner = computed(() => uid.value !== '' && toValue(workspace)?.ownerId === uid.value)
  const isAdmin = computed(
    () => !!toValue(workspace)?.members.some(({ userId, role }) => userId === uid.value && role === 'ADMIN'),
  )
  return { isOwner, isAdmin, canManage: computed(() => isOwner.value || isAdmin.value) }
}
