import { resolveNumberLocale } from '@/foundation/i18n/locales'
import { dateFormat } from '@/foundation/i18n/numberLocale'
import type { ConversationRow } from '@/server-state/conversations/provisionalRows'

export interface ConversationGroup {
  /** Stable, whatever language the title is in. */
  key: string
  /** Key of the title's text, or for months the date to write. */
  title: string | Date
  conversations: ConversationRow[]
}

export type SidebarListRow =
  | { type: 'leading'; key: string }
  | { type: 'header'; key: string; title: string | Date }
  | { type: 'conversation'; key: string; row: ConversationRow }
  | { type: 'loader'; key: string }
  /** In place of conversations. */
  | { type: 'empty'; key: string }

/** Estimated heights. Wrong ones make the list jump on mount. */
export const SIDEBAR_ROW_HEIGHTS = { leading: 40, header: 38, conversation: 50, loader: 36, empty: 200 }

/** Invalid times sort last. */
function activityTime({ lastMessage, updatedAt }: ConversationRow) {
  const time = Date.parse(lastMessage?.updatedAt || updatedAt)
  return Number.isNaN(time) ? Number.NEGATIVE_INFINITY : time
}

/** Pinned first, then by day, then by month in the calendar of `language`. */
export function groupConversations(
  rows: readonly ConversationRow[],
  now: Date,
  language: string,
): ConversationGroup[] {
  const daysAgo = (days: number) =>
    new Date(now.getFullYear(), now.getMonth(), now.getDate() - days).getTime()
  const recent = [
    { key: 'today', since: daysAgo(0) },
    { key: 'yesterday', since: daysAgo(1) },
    { key: 'lastweek', since: daysAgo(7) },
    { key: 'last30days', since: daysAgo(30) },
  ]
  const monthOf = (time: number) => {
    const date = new Date(time)
    const format = dateFormat(resolveNumberLocale(language), { day: 'numeric', numberingSystem: 'latn' })
    const day = Number(format.formatToParts(date).find(({ type }) => type === 'day')!.value)
    return new Date(date.getFullYear(), date.getMonth(), date.getDate() - day + 1)
  }
  const order = ['pinned', ...recent.map(({ key }) => key)]
  const groups = new Map<string, ConversationGroup>(
    order.map((key) => [key, { key, title: `common.${key}`, conversations: [] }]),
  )

  const byTime = rows
    .map((row) => ({ row, time: activityTime(row) }))
    .sort((a, b) => (a.time === b.time ? 0 : b.time - a.time))
  let month = new Date(Number.NaN)
  for (const { row, time } of byTime) {
    let key = row.isPinned ? 'pinned' : recent.find(({ since }) => time >= since)?.key
    if (!key && Number.isFinite(time)) {
      // Formatting is slow. Rows are sorted, so it is only done once per month.
      if (!(time >= month.getTime())) month = monthOf(time)
      key = month.toISOString()
    }
    key ??= 'undated'
    let group = groups.get(key)
    if (!group) {
      group = { key, title: key === 'undated' ? 'common.undated' : month, conversations: [] }
      groups.set(key, group)
    }
    group.conversations.push(row)
  }
  return [...groups.values()].filter(({ conversations }) => conversations.length > 0)
}

export function listRows(
  groups: ConversationGroup[],
  { leading, loading }: { leading: boolean; loading: boolean },
) {
  const rows: SidebarListRow[] = groups.flatMap(({ key, title, conversations }) => [
    { type: 'header' as const, key: `header:${key}`, title },
    ...conversations.map((row) => ({ type: 'conversation' as const, key: row.id, row })),
  ])
  if (!rows.length) rows.push({ type: 'empty', key: 'empty' })
  if (leading) rows.unshift({ type: 'leading', key: 'leading' })
  if (loading) rows.push({ type: 'loader', key: 'loader' })
  return rows
}
