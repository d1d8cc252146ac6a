import type { StreamPart } from '@api/content'
import { singleton } from '@/foundation/runtime/singleton'
import type { ReasoningOverlayEntry } from '../messages/chatMessage'
import { type ConversationStreamRuntime, createConversationStreamRuntime } from './streamRuntime'

type ReadReasoning = (parts: readonly StreamPart[]) => readonly ReasoningOverlayEntry[]

let readReasoning: ReadReasoning = () => []

/** Called by `content`, which knows how to extract reasoning from parts. */
export function readReasoningWith(read: ReadReasoning) {
  readReasoning = read
}

/** A singleton. */
export function useConversationStreamRuntime(): ConversationStreamRuntime {
  return singleton('conversation-stream-runtime', () =>
    createConversationStreamRuntime({ extractReasoning: (parts) => readReasoning(parts) }),
  )
}
