import { expect, test } from 'vitest'
import type { ConversationRow } from '../../../server-state/provisionalRows'
import { groupConversations } from './conversationGroups'

const row = (id: string, updatedAt: string | Date, isPinned = false) =>
  ({
    id,
    updatedAt: updatedAt instanceof Date ? updatedAt.toISOString() : updatedAt,
    isPinned,
  }) as ConversationRow

const now = new Date(2026, 11, 26, 10)
const show = (rows: ConversationRow[], language = 'en-US') =>
  groupConversations(rows, now, language)
    .map(({ key, conversations }) => `${key}: ${conversations.map(({ id }) => id).join(' ')}`)
    .join('; ')

test('days begin at local midnight, and pins stay on top however old', () => {
  const rows = [
    row('old-pin', new Date(2024, 1, 1), true),
    row('today', new Date(2026, 11, 26, 0, 0)),
    row('yesterday', new Date(2026, 11, 25, 23, 59)),
    row('week', new Date(2026, 11, 19)),
    row('month', new Date(2026, 10, 26)),
  ]
  expect(show(rows)).toBe(
    'pinned: old-pin; today: today; yesterday: yesterday; lastweek: week; last30days: month',
  )
})

test('months are those of the calendar that the language writes', () => {
  const rows = [
    row('march', new Date(2026, 2, 25)),
    row('april', new Date(2026, 3, 10)),
    row('march-25', new Date(2025, 2, 25)),
  ]
  expect(show(rows, 'en-US')).toBe('4/2026: april; 3/2026: march; 3/2025: march-25')
  expect(show(rows, 'fa-IR').split(';')).toHaveLength(2)
})

test('an unreadable time hides nothing and disturbs nobody', () => {
  expect(show([row('a', 'soon'), row('b', now), row('c', 'later')])).toBe('today: b; undated: a c')
})
