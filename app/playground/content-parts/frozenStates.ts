/*
 * Builds a fixed list of answer states, each a set of content parts with a title and a blurb, to
 * be shown without playback. Recorded answers are looked up by id and go in whole, cut at a named
 * stop, cut after the first matching part, or turned into their stored form. Two small builders
 * set the streaming flag; the last entry is written out by hand because it alone carries a
 * reasoning overlay. All of it is worked out once, when the module loads.
 */
import type { ContentPart, StreamPart } from '@api/content'
import { CONTENT_PART_FIXTURES } from '@api/fixtures/answers'
import { cutAtStop, throughFirst } from '@api/fixtures/playerStops'
import type { ReasoningOverlayEntry } from '@/server-state/messages/chatMessage'
import { storedCopyOf } from './storedCopy'

interface FrozenState {
  id: string
  title: string
  blurb: string
  /**
   * The union lets recorded stream parts and stored parts share one field. It is readonly because
   * a still may hold the fixture's own array, not a copy.
   */
  parts: readonly (ContentPart | StreamPart)[]
  /**
   * The parts can't tell this on their own: an empty list counts as live here, before the first
   * chunk.
   */
  streaming: boolean
  /**
   * Set only for the `overlay` state, whose parts have had their reasoning filtered out.
   */
  reasoningOverlay?: readonly ReasoningOverlayEntry[]
}

/**
 * An unknown id gives an empty list, not an error, so a mistyped one turns into a still without
 * parts. If two fixtures shared an id, the first would win.
 */
const fixture = (id: string) => CONTENT_PART_FIXTURES.find((entry) => entry.id === id)?.parts ?? []
/**
 * Four live cuts and the settled web search come from this one recording, so a change to that
 * fixture moves five stills at once.
 */
const news = fixture('news-search')

/**
 * Takes stream parts only, since stored parts belong to an answer that has already ended.
 */
const live = (id: string, title: string, blurb: string, parts: StreamPart[]): FrozenState => ({
  id,
  title,
  blurb,
  parts,
  streaming: true,
})
/**
 * Not streaming means that nothing more will come, not that the answer ended well: the interrupted
 * call is built here too.
 */
const settled = (id: string, title: string, blurb: string, parts: FrozenState['parts']): FrozenState => ({
  id,
  title,
  blurb,
  parts,
  streaming: false,
})

/** Every state of an answer, as a still. */
export const FROZEN_STATES: readonly FrozenState[] = [
  live(
    'thinking',
    'Thinking — before the first chunk',
    'The conversation is busy and nothing has arrived. The same row shows in the gaps between parts.',
    [],
  ),
  live(
    'reasoning',
    'Reasoning — streaming',
    'Open while it streams and following its newest line; it folds once it settles.',
    cutAtStop(news, 'reasoning'),
  ),
  live(
    'tool-input',
    'Tool input — arguments typing out',
    'The query builds up from arguments that are not complete yet.',
    cutAtStop(news, 'tool-input'),
  ),
  live(
    'tool-running',
    'Tool running — awaiting the result',
    'The arguments are complete and the result is pending. The reasoning above has folded.',
    cutAtStop(news, 'tool-running'),
  ),
  live(
    'answer',
    'Answer — text streaming after the tool',
    'The settled call stands above the growing text. Pictures of the sources wait for the end.',
    cutAtStop(news, 'answer'),
  ),
  settled(
    'web-done',
    'Web search — settled, with hero images',
    'Ten results, ten sources, and a strip of their pictures at the end.',
    news,
  ),
  settled(
    'brain-search',
    'Brain — semantic search',
    'Ranked hits with the words that matched.',
    throughFirst(fixture('brain-recall'), ({ type }) => type === 'tool-result'),
  ),
  settled(
    'brain-recall',
    'Brain — search, read, then follow the links',
    'Three calls to the Brain, one after the other.',
    fixture('brain-recall'),
  ),
  settled(
    'brain-miss',
    'Brain — nothing matched',
    'An empty result is information, not a failure.',
    fixture('brain-miss'),
  ),
  settled(
    'brain-save-batch',
    'Brain save — batch receipt',
    'Two entries saved and one skipped as a duplicate, told in one line.',
    fixture('brain-save-batch'),
  ),
  settled(
    'brain-save-single',
    'Brain save — one entry, deep-linkable',
    'The receipt names its entry, so it leads right to it.',
    fixture('brain-save-single'),
  ),
  settled(
    'failures',
    'Failures — all three kinds',
    'A call that failed, a result that reports an error, and a save that was refused.',
    fixture('tool-failures'),
  ),
  settled(
    'interrupted',
    'Interrupted — the stream died mid-tool',
    'The call is shown as interrupted, and nothing moves any more.',
    fixture('interrupted'),
  ),
  settled(
    'generic',
    'Generic tool — settled',
    'A tool that the application does not know. Its arguments and result can be read as they are.',
    fixture('generic-tool'),
  ),
  settled(
    'council',
    'Council — the deliberation panel',
    'Answers, a search, evaluations and the ranking fold into one panel above the verdict.',
    fixture('council'),
  ),
  settled(
    'research',
    'Agentic research — the timeline panel',
    'The run with its queries, sources and learnings as they came in, above the report.',
    fixture('research'),
  ),
  settled(
    'media',
    'Generated image + produced file',
    'Pictures and files stand between the texts, where they were made.',
    fixture('generated-media'),
  ),
  settled(
    'everything',
    'Everything at once',
    'Memories, a search with pictures, a split text, a receipt, a chart, and one part that nobody knows.',
    fixture('everything'),
  ),
  settled(
    'restored',
    'Restored from history',
    'The same answer from its stored parts, whose calls were never seen running.',
    fixture('restored-history'),
  ),
  {
    id: 'overlay',
    title: 'Stored row + retained reasoning',
    blurb: 'The stored message carries no reasoning; what was watched live returns to its places.',
    streaming: false,
    ...storedCopyOf(fixture('interleaved-thinking')),
  },
]
