import { expect, test } from 'vitest'
import type { ConversationRow } from '@/server-state/conversations/provisionalRows'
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
  const months = (language: string) =>
    groupConversations(rows, now, language).map(({ title, conversations }) => [
      new Intl.DateTimeFormat('en-CA').format(title as Date),
      ...conversations.map(({ id }) => id),
    ])
  expect(months('en-US')).toEqual([
    ['2026-04-01', 'april'],
    ['2026-03-01', 'march'],
    ['2025-03-01', 'march-25'],
  ])
  expect(months('fa-IR')).toEqual([
    ['2026-03-21', 'april', 'march'],
    ['2025-03-21', 'march-25'],
  ])
})

test('an unreadable time hides nothing and disturbs nobody', () => {
  expect(show([row('a', 'soon'), row('b', now), row('c', 'later')])).toBe('today: b; undated: a c')
})
