import type { Virtualizer } from '@tanstack/vue-virtual'

const MARGIN_PX = 8

/**
 * Scrolls an item to the middle of a list, unless it is already well in view. Uses computed positions to
 * avoid a forced layout.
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
