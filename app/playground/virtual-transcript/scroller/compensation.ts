/*
 * Gives the scroller's parts a shared choice of who corrects the scroll position and a shared
 * measure of closeness to the end.
 */
import type { Virtualizer } from '@tanstack/vue-virtual'

/** Who corrects the scroll position when a row changes height. */
export type CompensationMode = 'self' | 'renderer' | 'virtualizer' | 'both'

export type RowVirtualizer = Virtualizer<HTMLElement, HTMLElement, string>

export const END_THRESHOLD_PX = 120

export const distanceFromEnd = ({ scrollHeight, scrollTop, clientHeight }: HTMLElement) =>
  Math.max(0, scrollHeight - scrollTop - clientHeight)

export function applyVirtualizerAdjustment(virtualizer: RowVirtualizer, mode: CompensationMode) {
  const keepsDefaultPolicy = mode === 'virtualizer' || mode === 'both'
  // Undefined brings back the library's own rule; the constant false turns its correction off.
  virtualizer.shouldAdjustScrollPositionOnItemSizeChange = keepsDefaultPolicy ? undefined : () => false
}
