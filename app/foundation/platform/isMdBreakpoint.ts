/** Whether the window is phone-sized now. Not reactive. */
export function isMdBreakpoint(): boolean {
  return !matchMedia('(min-width: 48rem)').matches
}
