import { ref } from 'vue'

const isScrolled = ref(false)

/** True if the transcript is scrolled, which shows the header's background. */
export function useChatTranscriptScrolled() {
  return isScrolled
}
