import { reactive } from 'vue'
import { singleton } from '@/foundation/runtime/singleton'

const SIDES = ['top', 'right', 'bottom', 'left'] as const
const STYLES_SETTLE_MS = 150

/** Safe-area insets in px, by physical side. */
export type SafeAreaInsets = Record<(typeof SIDES)[number], number>

/** The device's safe-area insets, read from `--safe-*` custom properties. Shared. */
export function useSafeAreaInsets(): SafeAreaInsets {
  return singleton('safe-area-insets', () => {
    const insets = reactive<SafeAreaInsets>({ top: 0, right: 0, bottom: 0, left: 0 })
    const read = () => Object.assign(insets, readInsets())
    const readTwice = () => {
      read()
      // After rotating the device, styles may update after the event.
      setTimeout(read, STYLES_SETTLE_MS)
    }
    read()
    window.addEventListener('resize', readTwice)
    window.addEventListener('orientationchange', readTwice)
    return insets
  })
}

function readInsets(): SafeAreaInsets {
  const style = getComputedStyle(document.documentElement)
  const inset = (side: string) =>
    Math.max(0, Number.parseFloat(style.getPropertyValue(`--safe-${side}`)) || 0)
  return Object.fromEntries(SIDES.map((side) => [side, inset(side)])) as SafeAreaInsets
}
