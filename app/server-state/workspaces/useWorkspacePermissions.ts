import type { Workspace } from '@api/records'
import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { useAuthState } from '@/session/state/useAuthState'

/** What the signed-in person may do in a workspace; nothing while either is unknown. */
export function useWorkspacePermissions(workspace: MaybeRefOrGetter<Workspace | null | undefined>) {
  const { uid } = useAuthState()
  const isOwner = computed(() => uid.value !== '' && toValue(workspace)?.ownerId === uid.value)
  const isAdmin = computed(
    () => !!toValue(workspace)?.members.some(({ userId, role }) => userId === uid.value && role === 'ADMIN'),
  )
  return { isOwner, isAdmin, canManage: computed(() => isOwner.value || isAdmin.value) }
}
