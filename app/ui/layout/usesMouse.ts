import { useEventListener } from '@vueuse/core'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

let wasMouse = true

/**
 * Whether the last press came from a mouse or a finger, and no key has been pressed since. Screen readers, voice and
 * switch control send a `mousedown` too, in Chromium without a click count, in other browsers without a pressed
 * button. A finger may have none either.
 */
export const usesMouse = () => wasMouse

const options = { capture: true, passive: true }
const onPress = ({ detail, buttons }: MouseEvent) => {
  wasMouse = detail > 0 && (buttons > 0 || useCoarsePointer().value)
}
useEventListener('mousedown', onPress, options)
useEventListener('keydown', () => (wasMouse = false), options)
