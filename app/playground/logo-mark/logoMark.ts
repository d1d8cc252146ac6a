type Point = [x: number, y: number]
type Curve = [start: Point, firstHandle: Point, secondHandle: Point, end: Point]

export interface LogoLoaderProps {
  size?: number
  /** Divides every duration and delay. */
  speed?: number
}

export const LOGO_MARK_BOX = { x: -25, y: -25, width: 540, height: 615 }
export const LOGO_MARK_VIEWBOX = Object.values(LOGO_MARK_BOX).join(' ')
export const LOGO_MARK_CENTER = { x: 245, y: 282.4 }
export const LOGO_MARK_EYES = {
  left: { cx: 117.239, cy: 285.896, r: 37.69 },
  right: { cx: 373.199, cy: 285.896, r: 37.69 },
}

const HALF_BAND = 25

/** From the tip of the upper tail, across to the left loop and three quarters around its eye. */
// biome-ignore format: one curve a line
const ROUTE: Curve[] = [
  [[199, 26], [223, 54], [247, 82], [270, 111]],
  [[270, 111], [289, 135], [282, 174], [252, 179]],
  [[252, 179], [208, 186], [162, 190], [117, 194]],
  [[117, 194], [66, 198], [26, 235], [26, 286]],
  [[26, 286], [26, 334], [67, 372], [117, 372]],
  [[117, 372], [143, 372], [163, 356], [181, 340]],
]

export const LOGO_MARK_ROUTE = `M${format(ROUTE[0]![0])}${ROUTE.map(curveTo).join('')}`
export const LOGO_MARK_RIBBON = ribbonOutline()

/** An SVG transform that turns about the mark's centre. Half a turn lays one half of the knot on the other. */
export const turned = (degrees: number) => `rotate(${degrees} ${LOGO_MARK_CENTER.x} ${LOGO_MARK_CENTER.y})`

/** A wedge from the centre. Angles run clockwise from 12 o'clock. */
export function logoSectorPath(start: number, end: number, radius = 420): string {
  const { x, y } = LOGO_MARK_CENTER
  const pointAt = (degrees: number) => {
    const angle = ((degrees - 90) * Math.PI) / 180
    return format([x + radius * Math.cos(angle), y + radius * Math.sin(angle)])
  }
  const largeArc = end - start > 180 ? 1 : 0
  return `M${x} ${y}L${pointAt(start)}A${radius} ${radius} 0 ${largeArc} 1 ${pointAt(end)}Z`
}

/** Down one edge of the band and, by its symmetry, back up the other, with a round cap at each tip. */
function ribbonOutline(): string {
  const otherHalf = ROUTE.map((curve) => halfTurn(curve).reverse() as Curve).reverse()
  const upper = ROUTE.map(bandEdge)
  const lower = otherHalf.map(bandEdge)
  const edge = (first: Curve[], second: Curve[], nextStart: Point) =>
    `${first.map(curveTo).join('')}L${format(second[0]![0])}${second.map(curveTo).join('')}` +
    `A${HALF_BAND} ${HALF_BAND} 0 0 1 ${format(nextStart)}`

  const start = upper[0]![0]
  const down = edge(upper, lower, halfTurn(upper[0]!)[0])
  const up = edge(upper.map(halfTurn), lower.map(halfTurn), start)
  return `M${format(start)}${down}${up}Z`
}

/** Moves both ends sideways and scales the handles with the chord, which is exact for circular arcs. */
function bandEdge([start, firstHandle, secondHandle, end]: Curve): Curve {
  const newStart = beside(start, start, firstHandle)
  const newEnd = beside(end, secondHandle, end)
  const scale = distance(newStart, newEnd) / distance(start, end)
  const moveHandle = ([x, y]: Point, from: Point, to: Point): Point => [
    to[0] + (x - from[0]) * scale,
    to[1] + (y - from[1]) * scale,
  ]
  return [newStart, moveHandle(firstHandle, start, newStart), moveHandle(secondHandle, end, newEnd), newEnd]
}

/** Half a band to the left of a point, looking along `from` → `to`. */
function beside([x, y]: Point, from: Point, to: Point): Point {
  const scale = HALF_BAND / distance(from, to)
  return [x + (to[1] - from[1]) * scale, y - (to[0] - from[0]) * scale]
}

function halfTurn(curve: Curve): Curve {
  return curve.map(([x, y]) => [2 * LOGO_MARK_CENTER.x - x, 2 * LOGO_MARK_CENTER.y - y]) as Curve
}

function distance(from: Point, to: Point): number {
  return Math.hypot(to[0] - from[0], to[1] - from[1])
}

function curveTo([, ...points]: Curve): string {
  return `C${points.map(format).join(' ')}`
}

function format([x, y]: Point): string {
  return `${x.toFixed(1)} ${y.toFixed(1)}`
}
