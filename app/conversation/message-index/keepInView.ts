import type { Virtualizer } from '@tanstack/vue-virtual'

const MARGIN_PX = 8

/**
 * Brings a place of a list to its middle, unless it lies well within what is shown.
 * Asks the list for its position, since asking the page would make the browser lay it out.
 */
export function keepInView(
  { scrollElement, scrollOffset, scrollRect }: Virtualizer<HTMLElement, HTMLElement>,
  { start, size }: { start: number; size: number },
) {
  const top = scrollOffset ?? 0
  const height = scrollRect?.height ?? 0
  const isShown = start >= top + MARGIN_PX && start + size <= top + height - MARGIN_PX
  if (scrollElement && !isShown) scrollElement.scrollTop = Math.max(0, start - height / 2)
}
