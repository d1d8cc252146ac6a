import { useEventListener } from '@vueuse/core'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

/**
 * Whether a `mousedown` comes from a mouse or a finger. Screen readers, voice and switch control send one too, in
 * Chromium without a click count, in other browsers without a pressed button. A finger may have none either.
 */
export const isMousePress = ({ detail, buttons }: MouseEvent) =>
  detail > 0 && (buttons > 0 || useCoarsePointer().value)

let wasMouse = true
useEventListener('mousedown', (press) => (wasMouse = isMousePress(press)), { capture: true, passive: true })
useEventListener('keydown', () => (wasMouse = false), { capture: true, passive: true })

/** Whether the last press came from a mouse or a finger, and no key has been pressed since. */
export const usesMouse = () => wasMouse
