export interface RowSpan {
  index: number
  start: number
  end: number
}

interface Viewport {
  scrollOffset: number
  viewportHeight: number
  topInset: number
  bottomInset: number
}

/** The part of the viewport not covered by header and composer. */
export function readingBand({ scrollOffset, viewportHeight, topInset, bottomInset }: Viewport) {
  const top = scrollOffset + topInset
  return { top, bottom: Math.max(scrollOffset + viewportHeight - bottomInset, top) }
}

/** The last row that ends inside the reading band. */
export function readingRowIndex({
  rowAt,
  ...viewport
}: Viewport & { rowAt: (offset: number) => RowSpan | null }): number {
  const band = readingBand(viewport)
  const first = rowAt(band.top)?.index ?? 0
  const last = rowAt(band.bottom)
  if (!last) return first
  return Math.max(first, last.end <= band.bottom ? last.index : last.index - 1)
}
