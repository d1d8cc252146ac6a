import { ref, shallowRef } from 'vue'

const state = {
  /** The conversations behind the digits 1 to 9. */
  hotkeyConversationIds: shallowRef<string[]>([]),
  /** Every listed conversation, in the order of the sidebar. */
  orderedConversationIds: shallowRef<string[]>([]),
  /** The sidebar shows the digits. */
  isHotkeyOverlayActive: ref(false),
  /** Where a hotkey opens a conversation; the laboratory has pages of its own. */
  conversationHotkeyRoute: ref('chat-id'),
}

/** Written by the sidebar, read by the keys that move between conversations. */
export const useConversationHotkeyState = () => state
