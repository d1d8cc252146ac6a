/** True on phone-sized windows, at the moment of asking. */
export function isMdBreakpoint(): boolean {
  return window.innerWidth < 768
}
