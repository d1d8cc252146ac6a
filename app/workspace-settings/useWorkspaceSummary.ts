import type { Workspace } from '../../api/records'
import { useNumberLocale } from '../models/numberLocale'
import { useAuthState } from '../session/useAuthState'
import { translate } from '../shell/foundation/i18n'

/** How a workspace is described in a line: "Owner • 3 people". */
export function useWorkspaceSummary() {
  const { uid } = useAuthState()
  const { formatNumber } = useNumberLocale()
  const peopleCount = (count: number) => translate('people-count', { count: formatNumber(count) }, count)
  return {
    peopleCount,
    roleLine: ({ ownerId, members }: Workspace) =>
      `${translate(ownerId === uid.value ? 'owner' : 'member')} • ${peopleCount(members.length)}`,
  }
}
