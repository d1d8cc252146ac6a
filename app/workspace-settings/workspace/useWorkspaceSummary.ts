import type { Workspace } from '@api/records'
import { translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'
import { useAuthState } from '@/session/state/useAuthState'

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
