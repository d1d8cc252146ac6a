export interface Point {
  x: number
  y: number
}

export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

const EDGE_ZONE_PX = 48
const MAX_SCROLL_PX = 14

/** Pixels per frame, negative upwards: the deeper the pointer is in an edge zone, the faster. */
export function autoScrollSpeed(y: number, { top, bottom }: Pick<Box, 'top' | 'bottom'>): number {
  const speedAt = (distance: number) => MAX_SCROLL_PX * (1 - Math.max(distance, 0) / EDGE_ZONE_PX)
  if (y - top < EDGE_ZONE_PX) return -speedAt(y - top)
  return bottom - y < EDGE_ZONE_PX ? speedAt(bottom - y) : 0
}

export function keyAt({ x, y }: Point, boxes: ReadonlyMap<string, Box>): string | undefined {
  for (const [key, { left, top, right, bottom }] of boxes) {
    if (x >= left && x <= right && y >= top && y <= bottom) return key
  }
}

/** The order in which `key` has taken the place of `target`; null when nothing moves. */
export function moveKey(keys: readonly string[], key: string, target: string | undefined): string[] | null {
  if (!target || target === key || !keys.includes(key) || !keys.includes(target)) return null
  const order = keys.filter((other) => other !== key)
  order.splice(keys.indexOf(target), 0, key)
  return order
}
