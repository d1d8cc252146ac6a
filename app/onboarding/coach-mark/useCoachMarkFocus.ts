import { useEventListener } from '@vueuse/core'
import { returnFocusTo } from '@/foundation/overlays/returnFocusTo'

const MARK = '[data-coach-popover][data-state="open"]'

/** A mark never takes the focus by itself. This gives keyboard users a short way in, and their place back afterwards. */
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
      // After a tap, returning to a text field would call the keyboard up.
      const isByKeyboard = (target as Element).matches(':focus-visible')
      if (isByKeyboard && from instanceof Element && !from.closest(MARK)) origin = from
    },
    returnFocus(event: Event) {
      returnFocusTo(origin, event)
      origin = null
    },
  }
}
