import { useMediaQuery } from '@vueuse/core'

/** Text comes from a keyboard on the screen, where Enter is the only way to a new line. */
export const useSoftKeyboard = () => useMediaQuery('(hover: none) and (pointer: coarse)')
