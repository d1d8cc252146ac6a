import { ref } from 'vue'

const isScrolled = ref(false)
const isMovingDown = ref(false)

/** How the transcript is scrolled: the header gets a background, and leaves a cramped page to the text. */
export function useChatTranscriptScrolled() {
  return { isScrolled, isMovingDown }
}
