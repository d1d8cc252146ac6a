import type { Workspace } from '../../api/records'
import { useNumberLocale } from '../models/numberLocale'
import { useCurrentUserProfileQuery } from '../server-state/userProfile'
import { translate } from '../shell/foundation/i18n'

/** How a workspace is described in a line: "Owner • 3 people". */
export function useWorkspaceSummary() {
  const { data: profile } = useCurrentUserProfileQuery()
  const { formatNumber } = useNumberLocale()
  const peopleCount = (count: number) => translate('people-count', { count: formatNumber(count) }, count)
  return {
    peopleCount,
    roleLine: ({ ownerId, members }: Workspace) =>
      `${translate(ownerId === profile.value?.uid ? 'owner' : 'member')} • ${peopleCount(members.length)}`,
  }
}
