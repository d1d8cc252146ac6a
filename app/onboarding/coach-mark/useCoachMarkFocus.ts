import { useEventListener } from '@vueuse/core'
import { returnFocusTo } from '@/foundation/overlays/returnFocusTo'

const MARK = '[data-coach-popover][data-state="open"]'

/** Marks don't take the focus. Tab moves it into the mark, and closing returns it. */
export function useCoachMarkFocus({ takesTab }: { takesTab: () => boolean }) {
  let origin: Element | null = null

  useEventListener('keydown', (event) => {
    if (event.key !== 'Tab' || event.shiftKey || event.defaultPrevented || !takesTab()) return
    const mark = document.querySelector(MARK)
    if (!mark || mark.contains(document.activeElement)) return
    event.preventDefault()
    mark.querySelector<HTMLElement>('[data-part="primary"]')?.focus()
  })

  return {
    rememberOrigin({ target, relatedTarget: from }: FocusEvent) {
      // After a tap, focusing a text field would open the keyboard.
      const isByKeyboard = (target as Element).matches(':focus-visible')
      if (isByKeyboard && from instanceof Element && !from.closest(MARK)) origin = from
    },
    returnFocus(event: Event) {
      returnFocusTo(origin, event)
      origin = null
    },
  }
}
