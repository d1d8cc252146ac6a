import { createGlobalState, useMediaQuery } from '@vueuse/core'

/** True on touch-first devices: nothing hovers there, and a focused field raises the keyboard. */
export const useCoarsePointer = createGlobalState(() => useMediaQuery('(pointer: coarse)'))
