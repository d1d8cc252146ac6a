import { ref, shallowRef } from 'vue'

const state = {
  /** The conversations behind the digits 1 to 9. */
  hotkeyConversationIds: shallowRef<string[]>([]),
  /** Every listed conversation, in the order of the sidebar. */
  orderedConversationIds: shallowRef<string[]>([]),
  /** The sidebar shows the digits. */
  isHotkeyOverlayActive: ref(false),
  /** Route name for opening a conversation; the laboratory has its own. */
  conversationHotkeyRoute: ref('chat-id'),
}

/** Set by the sidebar and read by the shortcuts for switching conversations. */
export const useConversationHotkeyState = () => state
