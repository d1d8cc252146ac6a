import { useKeyModifier } from '@vueuse/core'

/** Followed from the start: a menu that mounts later has missed the key press. */
export const isShiftHeld = useKeyModifier('Shift', {
  events: ['keydown', 'keyup', 'pointerdown', 'pointerup'],
})
