/*
 * Checks the replay against the real fixture, mostly at slots where something changes, and the
 * rounding of durations.
 */
import { expect, it } from 'vitest'
import {
  eventsAt,
  formatStepDuration,
  groupLabel,
  groupThoughtEvents,
  stackStatus,
  TOTAL_SLOTS,
} from './stackReplay'

// The first four bodies have 130 words together, so slot 130 ends the fourth thought and slot 131
// is the first to show the call. Slot 475 falls between the second call and the last thought,
// whose 31 words bring the total to 506.
it.each([
  [0, 'thinking · step 0 of 15', []],
  [1, 'thinking · step 1 of 15', ['Thinking…']],
  [130, 'thinking · step 4 of 15', ['Thinking…']],
  [131, 'tool · searching the web', ['Thought for 15s', 'running']],
  [475, 'thinking · step 14 of 15', ['Thought for 15s', 'done', 'Thought for 29s', 'done']],
  [506, 'settled', ['Thought for 15s', 'done', 'Thought for 29s', 'done', 'Thought for 3s']],
])('at slot %i: %s', (cursor, status, rows) => {
  const events = eventsAt(cursor)
  const streaming = cursor < TOTAL_SLOTS
  const shown = groupThoughtEvents(events, streaming).map((group) => {
    if (group.kind === 'tool') return group.event.settled ? 'done' : 'running'
    return groupLabel({ thoughts: group.thoughts, streaming: group.live })
  })
  expect(stackStatus(events, streaming).text).toBe(status)
  expect(shown).toEqual(rows)
})

it('shows a live thought word by word, without a duration', () => {
  expect(eventsAt(2)).toMatchObject([{ visibleBody: 'They want ', measuredMs: null }])
})

// Half seconds round up, and 59.5 seconds must carry into the minute instead of reading 60s.
it.each([
  [0, '1s'],
  [1500, '2s'],
  [59_500, '1m 0s'],
  [65_000, '1m 5s'],
])('writes %i ms as %s', (milliseconds, text) => {
  expect(formatStepDuration(milliseconds)).toBe(text)
})
