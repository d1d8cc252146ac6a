import type { Workspace } from '@api/records'
import { translate } from '@/foundation/i18n/i18n'
import { useAuthState } from '@/session/state/useAuthState'

/** How a workspace is described in a line: "Owner • 3 people". */
export function useWorkspaceSummary() {
  const { uid } = useAuthState()
  const peopleCount = (count: number) => translate('people-count', count)
  return {
    peopleCount,
    roleLine: ({ ownerId, members }: Workspace) =>
      translate('role-and-people', {
        role: translate(ownerId === uid.value ? 'owner' : 'member'),
        people: peopleCount(members.length),
      }),
  }
}
