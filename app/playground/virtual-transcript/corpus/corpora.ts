import { createSeededRandom } from '@api/fixtures/streamTransport'
import type { TranscriptMessage } from '@/conversation/transcript-rows/transcriptRows'
import { toFixtureMessage } from './fixtureMessage'
import {
  BASE_CONVERSATION,
  COMPACTION_SUMMARY,
  DIAGRAMS,
  FOLLOW_UPS,
  PATHOLOGICAL,
  TINY,
  type Turn,
} from './scripts'

export const TRANSCRIPT_CORPORA = [
  { value: 'fixture', label: 'Fixture ×N' },
  { value: 'pathological', label: 'Pathological' },
  { value: 'tiny', label: 'Tiny' },
  { value: 'compacted', label: 'Compacted' },
  { value: 'diagrams', label: 'Diagrams' },
] as const

export type CorpusKind = (typeof TRANSCRIPT_CORPORA)[number]['value']

export interface TranscriptCorpus {
  conversationId: string
  /** Oldest first. */
  messages: TranscriptMessage[]
  compactedUntil: string | null
  compactionSummary: string | null
}

const SEED = 20260725
const REPEATS = 12
const PAGE_SIZE = 30
const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** Deterministic for the same kind and time. */
export function buildTranscriptCorpus(kind: CorpusKind, now: number): TranscriptCorpus {
  const messages = messagesOf(kind, now)
  const isCompacted = kind === 'compacted'
  return {
    conversationId: `transcript-${kind}`,
    messages,
    compactedUntil: isCompacted ? messages[Math.floor(0.4 * messages.length)]!.createdAt : null,
    compactionSummary: isCompacted ? COMPACTION_SUMMARY : null,
  }
}

/** How many messages stand before the message `cursor`; without one, all do. */
export function countBefore({ messages }: TranscriptCorpus, cursor: string | null): number {
  return cursor === null ? messages.length : messages.findIndex(({ id }) => id === cursor)
}

/** The page before the message `cursor`, or the newest one. */
export function pageOf(corpus: TranscriptCorpus, cursor: string | null) {
  const { messages } = corpus
  const end = countBefore(corpus, cursor)
  const start = Math.max(0, end - PAGE_SIZE)
  return { messages: messages.slice(start, end), nextCursor: start > 0 ? messages[start]!.id : null }
}

function messagesOf(kind: CorpusKind, now: number): TranscriptMessage[] {
  const random = createSeededRandom(SEED)

  switch (kind) {
    case 'pathological':
      return timed('sp', PATHOLOGICAL, now - 48 * MINUTE - DAY, () => Math.floor((1 + random() * 3) * MINUTE))
    case 'tiny':
      return timed('st', TINY, now - 15 * MINUTE, () => 90 * SECOND)
    case 'diagrams':
      return timed('dg', DIAGRAMS, now - 28 * MINUTE, () => MINUTE)
    default:
      return pairUserBursts(repeatedConversation(now, random))
  }
}

function timed(prefix: string, turns: Turn[], start: number, gap: () => number): TranscriptMessage[] {
  let time = start
  return turns.map((turn, index) => {
    time += gap()
    return toFixtureMessage({ ...turn, id: `${prefix}-${index}`, time })
  })
}

function repeatedConversation(now: number, random: () => number): TranscriptMessage[] {
  const messages: TranscriptMessage[] = []
  for (let repeat = 0; repeat < REPEATS; repeat++) {
    let time = now - (REPEATS - repeat) * 1.6 * DAY + Math.floor(random() * 4 * HOUR)
    for (const [index, turn] of BASE_CONVERSATION.entries()) {
      const id = `sv-${repeat}-${index}`
      time += Math.floor((40 + random() * 200) * SECOND)
      messages.push(toFixtureMessage({ ...turn, id, time }))
      if (turn.role !== 'USER' || random() >= 0.22) continue

      time += Math.floor((20 + random() * 100) * SECOND)
      const content = FOLLOW_UPS[Math.floor(random() * FOLLOW_UPS.length)]!
      messages.push(
        toFixtureMessage({ id: `${id}-burst`, role: 'USER', askFrom: turn.askFrom, content, time }),
      )
    }
  }
  return messages
}

/** Puts a group of two user messages across every third page boundary: its older page reshapes a mounted row. */
function pairUserBursts(messages: TranscriptMessage[]): TranscriptMessage[] {
  const asUser = ({ id, content, askFrom }: TranscriptMessage, time: number) =>
    toFixtureMessage({ id, role: 'USER', content, askFrom, time })
  const paired = [...messages]
  for (let index = messages.length - PAGE_SIZE; index > 1; index -= 3 * PAGE_SIZE) {
    const time = Date.parse(messages[index - 1]!.createdAt)
    paired[index - 1] = asUser(messages[index - 1]!, time)
    paired[index] = asUser(messages[index]!, time + 90 * SECOND)
  }
  return paired
}
