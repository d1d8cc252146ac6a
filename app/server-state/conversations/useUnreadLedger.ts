import { shallowReactive } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'

const unread = shallowReactive(new Set<string>())

// Earlier releases kept it on the device.
deviceStorage.write('ombrix:unread-ledger', null)

/** Conversations with an unread answer. */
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
