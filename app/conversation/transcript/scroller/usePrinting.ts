import { promiseTimeout, useEventListener } from '@vueuse/core'
import { nextTick, type Ref, ref } from 'vue'
import { useUserAgent } from '@/foundation/platform/useUserAgent'

/** Formulas and diagrams that aren't drawn yet. */
const UNFINISHED = '[data-source]'
const LONGEST_MS = 5_000
/** Unlike `key` and `code`, this is the browser's own P in every keyboard layout. */
const P_KEY = 80

/** True while the page is printed, which needs all rows. */
export function usePrinting(contentElement: Ref<HTMLElement | null>) {
  const { isApple } = useUserAgent()
  const isPrinting = ref(false)

  useEventListener(window, ['beforeprint', 'afterprint'], ({ type }) => {
    isPrinting.value = type === 'beforeprint'
  })

  // After `beforeprint`, browsers don't wait for what the added rows still have to draw.
  useEventListener(document, 'keydown', async (event) => {
    const { keyCode, metaKey, ctrlKey, shiftKey, altKey, defaultPrevented } = event
    const isCommand = isApple.value ? metaKey && !ctrlKey : ctrlKey && !metaKey
    if (keyCode !== P_KEY || !isCommand || shiftKey || altKey || defaultPrevented) return
    event.preventDefault()
    isPrinting.value = true
    await nextTick()
    const end = Date.now() + LONGEST_MS
    while (contentElement.value?.querySelector(UNFINISHED) && Date.now() < end) await promiseTimeout(50)
    await document.fonts.ready
    print()
  })

  return isPrinting
}
