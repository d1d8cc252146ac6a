import { onScopeDispose, ref } from 'vue'

const HIGHLIGHT_MS = 1200

/** The message that was jumped to stands out for a moment. */
export function useJumpHighlight() {
  const highlightedKey = ref<string | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined

  function highlight(key: string) {
    highlightedKey.value = key
    clearTimeout(timer)
    timer = setTimeout(() => {
      highlightedKey.value = null
    }, HIGHLIGHT_MS)
  }
  onScopeDispose(() => clearTimeout(timer))

  return { highlightedKey, highlight }
}
