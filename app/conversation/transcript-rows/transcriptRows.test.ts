import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { formatDayLabel } from './dayLabel'
import {
  buildTranscriptRows,
  dayDividerAtRow,
  liveAssistantMessageId,
  type TranscriptMessage,
  type TranscriptRowOptions,
  turnStartIndex,
} from './transcriptRows'

const MORNING = new Date(2026, 0, 10, 9).getTime()
const DAY = 86_400_000

function message(id: string, offsetMs = 0, fields: Partial<TranscriptMessage> = {}): TranscriptMessage {
  return {
    id,
    role: 'USER',
    content: id,
    createdAt: new Date(MORNING + offsetMs).toISOString(),
    userId: 'sara',
    userName: 'Sara',
    askFrom: 'meridian',
    status: 'COMPLETED',
    contentParts: [],
    reactions: [],
    isStreaming: false,
    revision: '1',
    ...fields,
  }
}

const answer = (id: string, offsetMs = 0) => message(id, offsetMs, { role: 'ASSISTANT', userId: undefined })
const at = (offsetMs: number) => new Date(MORNING + offsetMs).toISOString()
const joined = (afterMessageId: string, id = afterMessageId) =>
  ({ id, action: 'joined', userName: 'Navid', afterMessageId }) as const

describe('rows', () => {
  const cases: [string, TranscriptMessage[], TranscriptRowOptions, string[]][] = [
    ['nothing', [], {}, []],
    ['only the beginning', [], { showHistoryStart: true }, ['history-start']],
    [
      'a divider for each day, numbered when a day comes back',
      [message('a'), message('b', DAY), message('c')],
      {},
      [
        'day-divider:2026-01-10',
        'message:a',
        'day-divider:2026-01-11',
        'message:b',
        'day-divider:2026-01-10#2',
        'message:c',
      ],
    ],
    [
      'no divider for a first day that may have begun earlier',
      [message('a'), message('b', DAY)],
      { hasOlder: true },
      ['message:a', 'day-divider:2026-01-11', 'message:b'],
    ],
    [
      'a message without a readable time opens no day',
      [message('a'), message('b', 0, { createdAt: '?' }), message('c')],
      { hasOlder: true },
      ['message:a', 'message:b', 'message:c'],
    ],
    [
      'the compaction divider before the notes of the same message, both before the next day',
      [message('a'), message('b', DAY)],
      { hasOlder: true, compactedUntil: at(0), presenceEvents: [joined('a'), joined('gone')] },
      ['message:a', `compaction-divider:${at(0)}`, 'presence-event:a', 'day-divider:2026-01-11', 'message:b'],
    ],
    ['nothing compacted yet', [message('a')], { hasOlder: true, compactedUntil: at(-1) }, ['message:a']],
    ['an unreadable compaction time', [message('a')], { hasOlder: true, compactedUntil: '?' }, ['message:a']],
    [
      'an acknowledged message keeps the key of its local id',
      [message('server-id', 0, { localMessageId: 'local' })],
      { hasOlder: true, presenceEvents: [joined('local')] },
      ['message:local', 'presence-event:local'],
    ],
  ]
  test.each(cases)('%s', (_, messages, options, keys) => {
    expect(buildTranscriptRows(messages, options).map((row) => row.key)).toEqual(keys)
  })

  test.each([
    ['within five minutes', [message('a'), message('b', 300_000)], ['f-', '-l']],
    ['a moment later', [message('a'), message('b', 300_001)], ['fl', 'fl']],
    ['a clock that ran back', [message('a', 1), message('b')], ['fl', 'fl']],
    ['another person', [message('a'), message('b', 1, { userId: 'navid' })], ['fl', 'fl']],
    ['two answers', [answer('a'), answer('b', 1)], ['fl', 'fl']],
  ])('groups: %s', (_, messages, groups) => {
    const rows = buildTranscriptRows(messages, { hasOlder: true })
    expect(
      rows.map(
        (row) =>
          row.kind === 'message' && `${row.isFirstInGroup ? 'f' : '-'}${row.isLastInGroup ? 'l' : '-'}`,
      ),
    ).toEqual(groups)
  })

  test('a note between two messages breaks their group, and the revision tells', () => {
    const messages = [message('a'), message('b', 1)]
    const together = buildTranscriptRows(messages, { hasOlder: true })
    const apart = buildTranscriptRows(messages, { hasOlder: true, presenceEvents: [joined('a')] })
    expect(together[0]!.revision).not.toBe(apart[0]!.revision)
    expect(buildTranscriptRows(messages, { hasOlder: true })[0]!.revision).toBe(together[0]!.revision)
  })
})

test('the day in force at a row is the divider above it, or the first message of a headless day', () => {
  const rows = buildTranscriptRows([message('a'), message('b', 60), message('c', DAY)], { hasOlder: true })
  expect(dayDividerAtRow(rows, 1)).toMatchObject({ key: 'day-divider:head', day: '2026-01-10' })
  expect(dayDividerAtRow(rows, 99)?.key).toBe('day-divider:2026-01-11')
  expect(dayDividerAtRow([], 0)).toBeNull()
  expect(turnStartIndex(rows, 3)).toBe(2)
  expect(turnStartIndex(rows, 1)).toBe(1)
})

test.each([
  [
    'an answer that streams',
    [
      { id: 'q', role: 'USER', askFrom: 'm' },
      { id: 'a', role: 'ASSISTANT', isStreaming: true },
    ],
    'a',
  ],
  [
    'a comment below it',
    [
      { id: 'a', role: 'ASSISTANT', status: 'PENDING' },
      { id: 'c', role: 'USER', askFrom: null },
    ],
    'a',
  ],
  [
    'a question below it',
    [
      { id: 'a', role: 'ASSISTANT', status: 'PENDING' },
      { id: 'q', role: 'USER', askFrom: 'm' },
    ],
    null,
  ],
  [
    'a pending answer that no longer streams',
    [{ id: 'a', role: 'ASSISTANT', status: 'PENDING', isStreaming: false }],
    null,
  ],
])('the live answer: %s', (_, messages, id) => {
  expect(liveAssistantMessageId(messages)).toBe(id)
})

test('a question that could not be sent does not end the answer above it', () => {
  const answer = { id: 'answer', role: 'ASSISTANT', status: 'PENDING' }
  const failed = { id: 'failed', role: 'USER', askFrom: 'AUTO', sendFailure: { kind: 'unknown' } }
  expect(liveAssistantMessageId([answer, failed])).toBe('answer')
})

describe('day labels', () => {
  beforeEach(() => {
    vi.useFakeTimers()
    vi.setSystemTime(new Date(2026, 2, 12, 0, 30))
  })
  afterEach(() => void vi.useRealTimers())

  test.each([
    [new Date(2026, 2, 12, 23), 'Today'],
    [new Date(2026, 2, 11, 23, 59), 'Yesterday'],
    [new Date(2026, 2, 6), 'Friday'],
    [new Date(2026, 2, 13), 'Friday'],
    [new Date(2026, 2, 5), 'Mar 5'],
    [new Date(2025, 11, 31), 'Dec 31, 2025'],
    ['?', 'fallback'],
  ])('%s is %s', (date, label) => {
    expect(
      formatDayLabel(date, 'fallback', { today: 'Today', yesterday: 'Yesterday', locale: 'en-US' }),
    ).toBe(label)
  })

  test('name the year if it is another one in the calendar of the language', () => {
    const labelIn = (locale: string) =>
      formatDayLabel(new Date(2026, 2, 10), '', { today: '', yesterday: '', locale }, new Date(2026, 2, 25))
    expect([labelIn('en'), labelIn('fa')]).toEqual(['Mar 10', expect.stringContaining('۱۴۰۴')])
  })
})
