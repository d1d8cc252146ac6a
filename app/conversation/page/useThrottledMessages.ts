import { useThrottleFn } from '@vueuse/core'
import { type Ref, shallowRef, watch } from 'vue'
import type { ChatMessage } from '@/server-state/messages/chatMessage'

const GATHERED_MS = 100

/**
 * What the transcript is given: all of it is gone through for each change, so a growing answer reaches it in
 * steps. Nobody sees them, as its text appears at a pace of its own.
 */
export function useThrottledMessages(messages: Readonly<Ref<ChatMessage[]>>) {
  const calmMessages = shallowRef(messages.value)
  const follow = () => {
    calmMessages.value = messages.value
  }
  const followInSteps = useThrottleFn(follow, GATHERED_MS, true)
  watch(messages, (next) => (isOnlyGrowing(next, calmMessages.value) ? followInSteps() : follow()))
  return calmMessages
}

/** The growing answer isn't always the last message: comments may stand below it. */
function isOnlyGrowing(next: ChatMessage[], shown: ChatMessage[]): boolean {
  const isGrowing = (message: ChatMessage, before: ChatMessage) =>
    message.role === 'ASSISTANT' &&
    message.status === 'PENDING' &&
    message.id === before.id &&
    message.status === before.status
  return (
    next.length === shown.length &&
    next.every((message, index) => message === shown[index] || isGrowing(message, shown[index]!))
  )
}
