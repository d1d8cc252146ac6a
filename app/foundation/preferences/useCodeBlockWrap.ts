import { usePreference } from './preferences'

/** Long code lines wrap instead of scrolling. */
export const useCodeBlockWrap = () => ({ isWrapped: usePreference('codeBlockWrap') })
