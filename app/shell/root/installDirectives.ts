import type { Directive } from 'vue'
import { clickTrackDirective } from '@/foundation/analytics/clickTrackDirective'
import { anchorDirective } from '@/foundation/overlays/coachMarkAnchors'
import { type HapticEvent, isHapticEvent } from '@/foundation/platform/haptics'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import type { StartStep } from '@/foundation/runtime/StartStep'

type PointerMode = 'touchOnly' | 'cursorOnly'
type FocusValue = number | PointerMode | { delay?: number; when?: PointerMode } | undefined

function matchesPointerMode(mode?: PointerMode) {
  if (!mode) return true
  return matchMedia(`(pointer: ${mode === 'touchOnly' ? 'coarse' : 'fine'})`).matches
}

/** `v-focus`, `v-focus:cursorOnly`, `v-focus="300"`: focuses the element, or the first field in it. */
const focusDirective: Directive<HTMLElement, FocusValue, string, PointerMode> = {
  mounted(element, { arg, value }) {
    const options = typeof value === 'object' ? value : {}
    const mode = arg ?? (typeof value === 'string' ? value : options.when)
    const delay = typeof value === 'number' ? value : options.delay
    if (!matchesPointerMode(mode)) return
    setTimeout(() => {
      const field = element.matches('input, textarea')
        ? element
        : element.querySelector<HTMLElement>('input, textarea')
      field?.focus()
    }, delay || 0)
  },
}

const clickHandlers = new WeakMap<HTMLElement, (event: Event) => void>()

const DISABLED = '[disabled], [aria-disabled="true"], [data-disabled]'

/** `v-haptic`, `v-haptic:toggle`: haptic feedback for clicks in the phone shell. */
const hapticDirective: Directive<HTMLElement, HapticEvent | undefined, string, HapticEvent> = {
  mounted(element, { arg, value }) {
    const event = [arg, value].find(isHapticEvent) ?? 'tap'
    const onClick = () => {
      if (!element.matches(DISABLED)) useHaptics().play(event)
    }
    clickHandlers.set(element, onClick)
    element.addEventListener('click', onClick)
  },
  unmounted(element) {
    const onClick = clickHandlers.get(element)
    if (onClick) element.removeEventListener('click', onClick)
  },
}

export const installDirectives: StartStep = ({ app }) => {
  app.directive('focus', focusDirective)
  app.directive('click-track', clickTrackDirective)
  app.directive('haptic', hapticDirective)
  app.directive('anchor', anchorDirective)
}

declare module 'vue' {
  interface GlobalDirectives {
    vFocus: typeof focusDirective
    vClickTrack: typeof clickTrackDirective
    vHaptic: typeof hapticDirective
    vAnchor: typeof anchorDirective
  }
}
