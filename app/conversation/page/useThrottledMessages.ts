import { useThrottleFn } from '@vueuse/core'
import { type Ref, shallowRef, watch } from 'vue'
import type { ChatMessage } from '@/server-state/messages/chatMessage'

const GATHERED_MS = 100

/**
 * Throttles updates of a streaming answer, since each one processes the whole transcript. Invisible, as
 * streamed text is revealed at its own pace.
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

/** Comments may follow the streaming answer. */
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
