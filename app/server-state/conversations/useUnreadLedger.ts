import { shallowReactive } from 'vue'

const unread = shallowReactive(new Set<string>())

/** Conversations whose answer finished while the person was elsewhere. */
export function useUnreadLedger() {
  return {
    markUnread(conversationId: string) {
      if (conversationId) unread.add(conversationId)
    },
    markRead: (conversationId: string) => void unread.delete(conversationId),
    isUnread: (conversationId: string) => unread.has(conversationId),
    clear: () => unread.clear(),
  }
}
