import { createGlobalState, useMediaQuery } from '@vueuse/core'
import { computed } from 'vue'
import { usePreference } from './preferences'

/** True when the system or the person's own switch asks for less motion. */
export const useReducedMotion = createGlobalState(() => {
  const bySystem = useMediaQuery('(prefers-reduced-motion: reduce)')
  const bySwitch = usePreference('reduceMotion')
  return computed(() => bySystem.value || bySwitch.value)
})

/** Not reactive; for checks at the start of an animation. */
export const prefersReducedMotion = () => useReducedMotion().value
