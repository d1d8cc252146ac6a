const MARGIN_PX = 8

/** Brings a place of a scrolling list to its middle, unless it lies well within what is shown. */
export function keepInView(area: HTMLElement, { start, size }: { start: number; size: number }) {
  const { scrollTop, clientHeight } = area
  const isShown = start >= scrollTop + MARGIN_PX && start + size <= scrollTop + clientHeight - MARGIN_PX
  if (!isShown) area.scrollTop = Math.max(0, start - clientHeight / 2)
}
