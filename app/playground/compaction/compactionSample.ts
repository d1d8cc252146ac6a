/*
 * Builds a scripted chat of twenty turns, stamps each with a time, and splits it where a
 * compaction summary ends. The split runs once at import and compares parsed times, so the minute
 * offsets decide which side a turn lands on. COMPACTION_SAMPLE has to be initialised before the
 * split reads it, while the splitting function itself is hoisted and may stand last.
 */
import { alternatingTurns } from '../mock-chat/alternatingTurns'

const BASE_TIME = Date.parse('2026-07-24T09:00:00Z')
/**
 * One offset per message, in the same order. A message without an offset gives an invalid date, on
 * which toISOString throws while the module loads. The eleventh offset, 24, is also the end of the
 * history.
 */
const MINUTES = [0, 2, 4, 6, 9, 11, 14, 16, 19, 21, 24, 27, 41, 43, 46, 48, 52, 54, 58, 60]
/**
 * The expected size of the covered part: the offsets 0 to 24 are eleven entries, which leaves nine
 * recent turns. A mismatch merely warns, and the module still loads.
 */
const COMPACTED_COUNT = 11

const after = (minutes: number) => new Date(BASE_TIME + minutes * 60_000).toISOString()

export const COMPACTION_SAMPLE = {
  messages: alternatingTurns('m-', [
    'I want a type-safe factory for our query keys. Where do I start?',
    'With one object per domain, whose functions return constant tuples. Nothing else in the app spells a key.',
    'Should the keys be nested?',
    'Yes. A detail key begins with its list’s key, so invalidating a prefix reaches everything below it.',
    'Where do filters go?',
    'Last, as one object. Its property order does not matter, and a partial object still matches.',
    'Can a key carry the type of its data?',
    'Define the key together with its fetcher. The cache then infers what a read returns and what a write takes.',
    'We update the cache by hand in many places.',
    'Give each change a named helper beside the factory. Mutations and realtime events both call it.',
    'Good. Keys start with the user id, and helpers never create missing entries.',
    'Agreed. A helper that finds no entry leaves it to the next read.',
    'Back again. How does a helper patch a paged list?',
    'Map over the pages and replace the one item. Keep every other page’s identity, so that nothing else renders.',
    'And an insert?',
    'Put it on the first page, then read the loaded pages again. Numbered pages shift.',
    'What do I test?',
    'The helpers, against a real cache. The compiler covers the factory.',
    'Anything else before I start?',
    'Move one domain at a time, and delete its old keys in the same change.',
  ]).map((turn, index) => ({ ...turn, createdAt: after(MINUTES[index]!) })),
  history: {
    until: after(24),
    summary: [
      'Facts:',
      '- Each domain has one key factory that returns constant tuples.',
      '- Detail keys begin with the key of their list.',
      '- Filters come last, as one object.',
      '- A key is defined with its fetcher, so its data is typed.',
      '- Named helpers update the cache for mutations and events alike.',
      '- Every key starts with the user id.',
      '- Helpers never create missing entries.',
    ].join('\n'),
  },
}

export const { compacted, recent } = splitByCompaction(COMPACTION_SAMPLE)
if (compacted.length !== COMPACTED_COUNT) {
  console.warn('[context-compaction playground] sample data drifted from COMPACTED_COUNT')
}

/**
 * The bound is inclusive: the message stamped exactly at `until` counts as compacted, and the one
 * at minute 27 is the first recent one.
 */
function splitByCompaction({ messages, history }: typeof COMPACTION_SAMPLE) {
  const until = Date.parse(history.until)
  return {
    compacted: messages.filter(({ createdAt }) => Date.parse(createdAt) <= until),
    recent: messages.filter(({ createdAt }) => Date.parse(createdAt) > until),
  }
}
