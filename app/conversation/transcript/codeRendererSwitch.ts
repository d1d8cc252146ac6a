import { onMounted, ref } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'

type CodeRenderer = 'enhanced' | 'pre'

const STORAGE_KEY = 'transcript-code-renderer'

declare global {
  interface Window {
    /** For developers: shows code blocks plainly, to tell a renderer's cost from the rest. */
    __transcriptCode?: (renderer?: string) => CodeRenderer
  }
}

export function useCodeRendererSwitch() {
  const renderer = ref<CodeRenderer>(deviceStorage.read(STORAGE_KEY) === 'pre' ? 'pre' : 'enhanced')
  onMounted(() => {
    window.__transcriptCode = (next) => {
      if (next === 'pre' || next === 'enhanced') {
        renderer.value = next
        deviceStorage.write(STORAGE_KEY, next)
      }
      return renderer.value
    }
  })
  return renderer
}
