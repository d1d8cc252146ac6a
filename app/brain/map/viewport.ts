export interface Point {
  x: number
  y: number
}

/** The map's size in screen pixels, where its origin lies there, and its zoom. */
export interface Viewport {
  width: number
  height: number
  origin: Point
  scale: number
}

/** A node just outside the view can still reach into it with its label. */
const MARGIN_PX = 120

export const toScreen = ({ x, y }: Point, { origin, scale }: Viewport): Point => ({
  x: origin.x + x * scale,
  y: origin.y + y * scale,
})

export function isNearView(point: Point, viewport: Viewport) {
  const { x, y } = toScreen(point, viewport)
  return x > -MARGIN_PX && y > -MARGIN_PX && x < viewport.width + MARGIN_PX && y < viewport.height + MARGIN_PX
}

export const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)
