import { ref } from 'vue'

const entryCount = ref(0)
const isDrawerOpen = ref(false)

/** Shared by the chat page, which fills it, the header, which opens the drawer, and the lessons. */
export function useChatMessageIndexState() {
  return { entryCount, isDrawerOpen }
}
