/** True on phone-sized windows, at the moment of asking. */
export function isMdBreakpoint(): boolean {
  return !matchMedia('(min-width: 48rem)').matches
}
