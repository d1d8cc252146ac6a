import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { reactionKey } from '@/server-state/messages/reactions'
import type { TranscriptMessage } from '../transcript-rows/transcriptRows'
import type { ReasoningDurations } from './reasoningTimer'

interface LiveState {
  liveId: string | null
  durations: ReasoningDurations
}

/** Returns the same object while a message looks the same, so that only changed rows re-render. */
export function createTranscriptMessages() {
  let known = new Map<string, { source: ChatMessage; record: TranscriptMessage }>()

  return (messages: readonly ChatMessage[], { liveId, durations }: LiveState): TranscriptMessage[] => {
    const next: typeof known = new Map()
    const records = messages.map((source) => {
      const isStreaming = source.id === liveId
      const segmentDurations = durations.get(source.id)
      const before = known.get(source.id)
      const hasSameState =
        before?.record.isStreaming === isStreaming &&
        before.record.reasoningSegmentDurations === segmentDurations
      let record = before?.record
      if (!record || !hasSameState || before?.source !== source) {
        const fresh = toTranscriptMessage(source, isStreaming, segmentDurations)
        // An edited question may have the same time with a new text.
        const looksSame = record?.revision === fresh.revision && record.content === fresh.content
        if (!record || !hasSameState || !looksSame) record = fresh
      }
      next.set(source.id, { source, record })
      return record
    })
    known = next
    return records
  }
}

function toTranscriptMessage(
  message: ChatMessage,
  isStreaming: boolean,
  reasoningSegmentDurations: TranscriptMessage['reasoningSegmentDurations'],
): TranscriptMessage {
  return {
    ...message,
    contentParts: livePartsOf(message),
    reasoningSegmentDurations,
    isStreaming,
    revision: [
      message.updatedAt || message.id,
      message.role === 'USER' ? message.userName : message.modelName,
      message.sendFailure?.kind,
      message.sendFailure?.message,
      message.streamError?.httpStatus,
      message.streamError?.message,
      message.streamRevision,
      isStreaming ? 'live' : undefined,
      message.reactions?.map(reactionKey).join(',') || undefined,
    ]
      .map((part) => part ?? '-')
      .join(':'),
  }
}

/** The streamed parts, else the stored ones. */
export function livePartsOf(message: ChatMessage): TranscriptMessage['contentParts'] {
  const isLive = message.role === 'ASSISTANT' && message.status === 'PENDING' && message.activeStreamBuffer
  return isLive || message.contentParts || []
}
