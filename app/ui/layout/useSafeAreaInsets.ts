import { reactive } from 'vue'
import { singleton } from '@/foundation/runtime/singleton'

const SIDES = ['top', 'right', 'bottom', 'left'] as const
const STYLES_SETTLE_MS = 150

/** Distances in px that content keeps from the screen's edges. Physical sides, whatever the direction. */
export type SafeAreaInsets = Record<(typeof SIDES)[number], number>

/** The device's insets, read from the page's `--safe-*` properties and shared by the whole page. */
export function useSafeAreaInsets(): SafeAreaInsets {
  return singleton('safe-area-insets', () => {
    const insets = reactive<SafeAreaInsets>({ top: 0, right: 0, bottom: 0, left: 0 })
    const read = () => Object.assign(insets, readInsets())
    const readTwice = () => {
      read()
      // After a turn of the device the styles may follow the event.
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
