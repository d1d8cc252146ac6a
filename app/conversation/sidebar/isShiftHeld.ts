import { useKeyModifier } from '@vueuse/core'

/** Tracked globally, since a menu that mounts later has missed the key press. */
export const isShiftHeld = useKeyModifier('Shift', {
  events: ['keydown', 'keyup', 'pointerdown', 'pointerup'],
})
