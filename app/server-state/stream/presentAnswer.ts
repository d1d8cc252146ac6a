import type { StreamPart } from '@api/content'
import type { AssistantMessage } from '@api/records'
import type { ChatMessage, ReasoningOverlayEntry, StreamError } from '../messages/chatMessage'
import { mergeContentParts } from '../messages/mergeContentParts'
import { joinTextDeltas, overlayRevision, type RestStreamView, restStreamView } from './streamParts'
import type { StreamEntry } from './streamRuntime'

export interface AnswerState {
  live?: StreamEntry
  error: StreamError | null
  /** The reasoning of a finished answer. */
  overlay?: readonly ReasoningOverlayEntry[]
}

export function presentAnswer(message: AssistantMessage & ChatMessage, state: AnswerState): ChatMessage {
  return message.status === 'PENDING' ? presentRunning(message, state) : presentFinished(message, state)
}

function presentFinished(
  message: AssistantMessage & ChatMessage,
  { error, overlay }: AnswerState,
): ChatMessage {
  return {
    ...message,
    streamError: error,
    isStreaming: false,
    ...(overlay?.length && {
      reasoningOverlay: overlay,
      streamRevision: `settled:${overlayRevision(overlay)}`,
    }),
  }
}

function presentRunning(message: AssistantMessage & ChatMessage, { live, error }: AnswerState): ChatMessage {
  const { activeStreamBuffer: buffer } = message
  const rest = buffer?.length ? restStreamView(buffer) : undefined
  const joined = live ? continueRest(live, rest) : { parts: rest?.parts ?? [], text: rest?.content ?? '' }
  const { parts, text } = live?.gapAt === undefined ? joined : untilGap(joined, rest)
  const hasStreamData = live !== undefined || buffer !== undefined
  const streamRevision = live
    ? `live:${live.revision}:${parts.length}`
    : (rest?.revision ?? (hasStreamData ? 'rest:empty' : undefined))
  return {
    ...message,
    content: text || message.content,
    streamError: error,
    isStreaming: !error && (!live || live.phase === 'streaming'),
    ...(hasStreamData && { activeStreamBuffer: parts }),
    ...(streamRevision && { streamRevision }),
  }
}

/** After a reload, the stored parts are the answer's beginning and the live ones its end. */
function continueRest(
  live: StreamEntry,
  rest: RestStreamView | undefined,
): Pick<StreamEntry, 'parts' | 'text'> {
  if (live.authoritative || !rest) return live
  const first = live.parts[0]
  const last = live.parts.at(-1)
  if (!first || !last) return { parts: rest.parts, text: rest.content }
  const restLast = rest.parts.at(-1)?.seq ?? -1
  const isGapless = last.seq - first.seq + 1 === live.parts.length
  if (first.seq > restLast || (isGapless && last.seq >= restLast)) {
    const head = headBefore(rest, first.seq)
    return { parts: head.parts.concat(live.parts), text: head.text + live.text }
  }
  const parts = mergeContentParts(rest.parts, live.parts) ?? []
  return { parts, text: joinTextDeltas(parts) }
}

function untilGap(
  answer: Pick<StreamEntry, 'parts' | 'text'>,
  rest: RestStreamView | undefined,
): Pick<StreamEntry, 'parts' | 'text'> {
  // What the stored parts lack won't come any more.
  let next = (rest?.parts.at(-1)?.seq ?? -1) + 1
  const end = answer.parts.findIndex(({ seq }) => seq >= next && seq !== next++)
  if (end < 0) return answer
  const parts = answer.parts.slice(0, end)
  return { parts, text: joinTextDeltas(parts) }
}

interface Head {
  seq: number
  parts: StreamPart[]
  text: string
}

const heads = new WeakMap<RestStreamView, Head>()

/** Cached, so that it isn't joined again for each new part. */
function headBefore(rest: RestStreamView, seq: number): Head {
  let head = heads.get(rest)
  if (head?.seq !== seq) {
    const parts = rest.parts.filter((part) => part.seq < seq)
    head = { seq, parts, text: joinTextDeltas(parts) }
    heads.set(rest, head)
  }
  return head
}
