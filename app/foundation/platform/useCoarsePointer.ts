import { createGlobalState, useMediaQuery } from '@vueuse/core'

/** True on touch devices, which have no hover and open a keyboard for focused fields. */
export const useCoarsePointer = createGlobalState(() => useMediaQuery('(pointer: coarse)'))
