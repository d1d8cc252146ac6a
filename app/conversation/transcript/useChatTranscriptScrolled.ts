import { ref } from 'vue'

const isScrolled = ref(false)

/** True while something of the transcript is hidden above; headers draw their background then. */
export function useChatTranscriptScrolled() {
  return isScrolled
}
