import type { StreamPart } from '@api/content'
import { singleton } from '@/foundation/runtime/singleton'
import type { ReasoningOverlayEntry } from '../messages/chatMessage'
import { type ConversationStreamRuntime, createConversationStreamRuntime } from './streamRuntime'

type ReadReasoning = (parts: readonly StreamPart[]) => readonly ReasoningOverlayEntry[]

let readReasoning: ReadReasoning = () => []

/** Called by the room that draws answers: only it knows how parts become stretches of reasoning. */
export function readReasoningWith(read: ReadReasoning) {
  readReasoning = read
}

/** The one store of answers that are being written. */
export function useConversationStreamRuntime(): ConversationStreamRuntime {
  return singleton('conversation-stream-runtime', () =>
    createConversationStreamRuntime({ extractReasoning: (parts) => readReasoning(parts) }),
  )
}
