export interface Dot {
  /** Rest position. */
  cx: number
  cy: number
  /** Offset from the rest position. */
  ox: number
  oy: number
  vx: number
  vy: number
  phase: 'idle' | 'flying' | 'returning'
  /** Seconds since it began to return. */
  t: number
  sx: number
  sy: number
}

type Vector = readonly [x: number, y: number]

const COLOUR_STEPS = 12
const LONGEST_GLIDE = 130

/** A centred grid of dots at rest. */
export function layDots(width: number, height: number, dotSize: number, gap: number): Dot[] {
  const cell = dotSize + gap
  const count = (length: number) => Math.max(1, Math.floor((length + gap) / cell))
  const start = (length: number) => (length - (count(length) * cell - gap)) / 2 + dotSize / 2
  return Array.from({ length: count(height) }, (_, row) =>
    Array.from({ length: count(width) }, (_, column) => ({
      cx: start(width) + column * cell,
      cy: start(height) + row * cell,
      ...atRest(),
    })),
  ).flat()
}

const atRest = () => ({ ox: 0, oy: 0, vx: 0, vy: 0, phase: 'idle' as const, t: 0, sx: 0, sy: 0 })

export function restDots(dots: Dot[]) {
  for (const dot of dots) Object.assign(dot, atRest())
}

/** Pushes a dot, by 130 px at most. */
export function pushDot(dot: Dot, [x, y]: Vector, resistance: number) {
  const speed = Math.hypot(x, y)
  if (dot.phase === 'flying' || speed < 1) return
  const scale = Math.min(1, Math.sqrt(2 * resistance * LONGEST_GLIDE) / speed)
  Object.assign(dot, { vx: x * scale, vy: y * scale, phase: 'flying' })
}

/** Pushes the dots near a moving pointer. */
export function sweepDots(dots: Dot[], [x, y]: Vector, [vx, vy]: Vector, reach: number, resistance: number) {
  for (const dot of dots)
    if (Math.hypot(dot.cx - x, dot.cy - y) <= reach)
      pushDot(dot, [dot.cx - x + vx * 0.005, dot.cy - y + vy * 0.005], resistance)
}

export function shockDots(dots: Dot[], [x, y]: Vector, radius: number, strength: number, resistance: number) {
  for (const dot of dots) {
    const distance = Math.hypot(dot.cx - x, dot.cy - y)
    if (distance >= radius) continue
    const force = strength * (1 - distance / radius)
    pushDot(dot, [(dot.cx - x) * force, (dot.cy - y) * force], resistance)
  }
}

/** Advances the animation. Returns whether any dot is moving. */
export function moveDots(dots: Dot[], seconds: number, resistance: number, returnDuration: number) {
  let isMoving = false
  for (const dot of dots) {
    if (dot.phase === 'idle') continue
    isMoving = true
    if (dot.phase === 'flying') {
      const speed = Math.hypot(dot.vx, dot.vy)
      const loss = resistance * seconds
      if (speed > loss) {
        dot.vx *= (speed - loss) / speed
        dot.vy *= (speed - loss) / speed
        dot.ox += dot.vx * seconds
        dot.oy += dot.vy * seconds
        continue
      }
      Object.assign(dot, { vx: 0, vy: 0, sx: dot.ox, sy: dot.oy, t: 0, phase: 'returning' })
    }
    dot.t += seconds
    const way = dot.t / returnDuration
    if (way >= 1) Object.assign(dot, atRest())
    else {
      dot.ox = dot.sx * (1 - elasticOut(way))
      dot.oy = dot.sy * (1 - elasticOut(way))
    }
  }
  return isMoving
}

const elasticOut = (a: number) => 2 ** (-10 * a) * Math.sin(((a - 0.1875) * 2 * Math.PI) / 0.75) + 1

/** From the resting colour to that of the dots nearest the pointer. */
export function colourRamp(base: string, active: string): string[] {
  const [from, to] = [channels(base), channels(active)]
  return Array.from({ length: COLOUR_STEPS }, (_, i) => {
    const mixed = from.map((value, c) => Math.round(value + ((to[c]! - value) * i) / (COLOUR_STEPS - 1)))
    return `rgb(${mixed.join(',')})`
  })
}

function channels(colour: string) {
  const [, hex] = /^#?([\da-f]{6})$/i.exec(colour) ?? []
  return [0, 2, 4].map((i) => (hex ? Number.parseInt(hex.slice(i, i + 2), 16) : 0))
}

/** Which step of the ramp a dot takes. */
export function colourStep(distance: number, proximity: number) {
  if (distance > proximity) return 0
  return Math.min(COLOUR_STEPS - 1, Math.round((1 - distance / proximity) * (COLOUR_STEPS - 1)))
}
