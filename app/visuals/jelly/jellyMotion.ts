/*
 * Computes the figure's pose, tentacle curves, gaze and blink from a preset and a time in seconds.
 * The preset is first scaled by intensity, then sines give the body's sway, bob and drift. The
 * speeds of sway and bob, taken from two nearby samples, bend the tentacles against the motion.
 * Nothing is remembered between calls, so equal arguments give equal frames and callers may jump
 * in time.
 */
import { JELLY_EYE_PATH, JELLY_PUPIL, TENTACLES } from './jellyArtwork'

export type JellyMotionPresetName = 'rest' | 'float' | 'search' | 'swim'

/** Amplitudes (A) and periods in seconds (T) of what the body, the tentacles and the eye do. */
export interface JellyMotionPreset {
  /** Degrees. */
  swayA0: number
  swayT0: number
  swayA1: number
  swayT1: number
  /** `tanh` dwells at both ends of the main sway. */
  shape: 'sine' | 'tanh'
  /** Artwork units, as the drift and the thrust. */
  bobA: number
  bobT: number
  bobA2: number
  bobT2: number
  driftA: number
  driftT: number
  thrustA: number
  /** Also the period of the pulse. */
  thrustT: number
  /** Radians. */
  waveA: number
  waveT: number
  /** How far the tip's wave is behind the root's, in radians. */
  waveK: number
  /** How far the tentacles trail a turn, in seconds. */
  dragC: number
  /** How far they spread when the body sinks. */
  splayC: number
  look: 'rest' | 'wander' | 'lean' | 'ahead'
  blink: boolean
  /**
   * Fraction by which the height swings about 1: at 0.012 the bell goes between 0.988 and 1.012 of
   * its height.
   */
  pulse: number
}

export interface JellyPose {
  drift: number
  bob: number
  sway: number
  /** Height of the pulsing bell; its width is the inverse. */
  sc: number
}

/**
 * The pose appears twice: `bodyTransform` as SVG text with rounded numbers, `body` as plain
 * numbers for callers that build their own matrix.
 */
export interface JellyFrame {
  bodyTransform: string
  body: JellyPose
  tentacles: { d: string; cx: number; cy: number }[]
  eyeD: string
  blink: boolean
}

export type Point = readonly [x: number, y: number]

const FLOAT: JellyMotionPreset = {
  swayA0: 3.4,
  swayT0: 6.3,
  swayA1: 1.6,
  swayT1: 9.7,
  shape: 'sine',
  bobA: 9,
  bobT: 4.6,
  bobA2: 4,
  bobT2: 7.3,
  driftA: 6,
  driftT: 11.2,
  thrustA: 0,
  thrustT: 3.4,
  waveA: 0.115,
  waveT: 3.1,
  waveK: 2.6,
  dragC: 0.55,
  splayC: 0.01,
  look: 'wander',
  blink: true,
  pulse: 0.012,
}

export const JELLY_MOTION_PRESETS: Record<JellyMotionPresetName, JellyMotionPreset> = {
  rest: { ...scaleJellyPreset(FLOAT, 0), look: 'rest' },
  float: FLOAT,
  search: {
    ...FLOAT,
    swayA0: 6.5,
    swayT0: 7.2,
    swayA1: 1.2,
    swayT1: 4.9,
    shape: 'tanh',
    bobA: 7,
    bobT: 4.2,
    bobA2: 3,
    bobT2: 6.9,
    driftA: 10,
    driftT: 13.4,
    waveA: 0.1,
    waveT: 2.9,
    waveK: 2.4,
    dragC: 0.62,
    splayC: 0.008,
    look: 'lean',
    pulse: 0.01,
  },
  swim: {
    ...FLOAT,
    swayA0: 2.6,
    swayT0: 5.9,
    swayA1: 1.1,
    swayT1: 8.3,
    bobA: 4,
    bobT: 6.1,
    bobA2: 2,
    bobT2: 9.1,
    driftA: 5,
    driftT: 10.7,
    thrustA: 22,
    waveA: 0.13,
    waveT: 3.4,
    waveK: 3,
    dragC: 0.5,
    splayC: 0.014,
    look: 'ahead',
    pulse: 0.02,
  },
}

/**
 * Points become lengths and absolute angles, so a tentacle can bend without stretching. `side`
 * makes the first three spread opposite to the others, so their order in the artwork matters.
 */
export const JELLY_TENTACLE_RIGS = TENTACLES.map(({ points, w, ballR, phase, gain }, index) => ({
  root: points[0] as Point,
  segs: segmentsOf(points),
  w,
  ballR,
  phase,
  gain,
  side: index < 3 ? -1 : 1,
}))

/**
 * Evaluated while the module loads, so it has to stand below the presets and the rigs. All
 * amplitudes of `rest` are 0, which leaves the tentacles in their drawn shape.
 */
export const JELLY_REST_FRAME = evaluateJellyFrame(JELLY_MOTION_PRESETS.rest, 0)

/** The whole figure at a moment; any moment may be asked for, in any order. */
export function evaluateJellyFrame(
  preset: JellyMotionPreset,
  t: number,
  intensity = 1,
  gazeOffset?: Point,
): JellyFrame {
  const motion = scaleJellyPreset(preset, intensity)
  const body = poseOf(motion, t)
  // Two samples 0.12 s apart give the speed at `t`. If the sway grows by 1.2 degrees between them,
  // that is 10 degrees or 0.175 radians a second, and a `dragC` of 0.55 bends the tip by about
  // 0.096 radians.
  const before = sampleBody(motion, t - 0.06)
  const after = sampleBody(motion, t + 0.06)
  const turning = (((after.sway - before.sway) * Math.PI) / 180 / 0.12) * motion.dragC
  const sinking = ((after.bob - before.bob) / 0.12) * motion.splayC * 0.06

  const tentacles = JELLY_TENTACLE_RIGS.map(({ root, segs, phase, gain, side }) => {
    // The powers of `u` are above 1, so the root stays stiff and the tip moves most: halfway
    // along, `reach` is about 0.39. The tip, where `u` is 1, gets the full bend.
    const points = walk(root, segs, (u) => {
      const reach = u ** 1.35
      const wave = motion.waveA * gain * Math.sin(turn(t, motion.waveT) - motion.waveK * u + phase) * reach
      return wave - turning * u ** 1.2 - sinking * side * reach
    })
    const [cx, cy] = points.at(-1)!
    return { d: catmullRomPath(points), cx, cy }
  })

  // The gaze takes the intensity itself, because its amplitudes are constants in `gazeAt` and not
  // part of the scaled preset.
  const [gazeX, gazeY] = gazeAt(motion, body, t, intensity, gazeOffset)
  const { sc, drift, bob, sway } = body
  return {
    bodyTransform: `translate(${drift.toFixed(1)} ${bob.toFixed(1)}) rotate(${sway.toFixed(2)} 377 250) translate(377 420) scale(${(1 / sc).toFixed(4)} ${sc.toFixed(4)}) translate(-377 -420)`,
    body,
    tentacles,
    eyeD: JELLY_EYE_PATH + circlePath(JELLY_PUPIL.x + gazeX, JELLY_PUPIL.y + gazeY, JELLY_PUPIL.r),
    blink: motion.blink && isBlinking(t),
  }
}

/** The body at a moment, scaled by how far the motion has grown. */
export const jellyPoseAt = (preset: JellyMotionPreset, t: number, intensity = 1): JellyPose =>
  poseOf(scaleJellyPreset(preset, intensity), t)

/**
 * Scales amplitudes but leaves periods alone, so a growing motion keeps its rhythm and ends
 * exactly in the full one. From 1 upwards the preset itself is returned, not a copy. Blinking
 * can't be scaled and starts above one half.
 */
function scaleJellyPreset(preset: JellyMotionPreset, k: number): JellyMotionPreset {
  if (k >= 1) return preset
  return {
    ...preset,
    swayA0: preset.swayA0 * k,
    swayA1: preset.swayA1 * k,
    bobA: preset.bobA * k,
    bobA2: preset.bobA2 * k,
    driftA: preset.driftA * k,
    thrustA: preset.thrustA * k,
    waveA: preset.waveA * k,
    dragC: preset.dragC * k,
    splayC: preset.splayC * k,
    pulse: preset.pulse * k,
    blink: preset.blink && k > 0.5,
  }
}

function poseOf(motion: JellyMotionPreset, t: number): JellyPose {
  return { ...sampleBody(motion, t), sc: 1 + motion.pulse * Math.sin(turn(t, motion.thrustT)) }
}

/**
 * Each sine has its own phase, so the parts don't pass zero together at time 0. Dividing by
 * `tanh(2.4)` keeps the extremes at `swayA0`, while a `main` of 0.5 already gives about 0.85 of
 * it. The thrust is subtracted because y grows downwards.
 */
function sampleBody(motion: JellyMotionPreset, t: number) {
  const main = Math.sin(turn(t, motion.swayT0) + 0.7)
  return {
    sway:
      motion.swayA0 * (motion.shape === 'tanh' ? Math.tanh(2.4 * main) / Math.tanh(2.4) : main) +
      motion.swayA1 * Math.sin(turn(t, motion.swayT1) + 2.1),
    bob:
      motion.bobA * Math.sin(turn(t, motion.bobT) + 1.3) +
      motion.bobA2 * Math.sin(turn(t, motion.bobT2) + 3.7) -
      motion.thrustA * thrustAt(motion, t),
    drift: motion.driftA * Math.sin(turn(t, motion.driftT) + 0.4),
  }
}

/**
 * Runs from 0 at the start of a period to 1 in its middle, a quarter period after the pulse peaks.
 * The exponent narrows the push: halfway up the sine it is about 0.31. The base can't go below 0,
 * where a fractional power would give NaN.
 */
function thrustAt({ thrustT }: JellyMotionPreset, t: number) {
  return (0.5 + 0.5 * Math.sin(turn(t, thrustT) - Math.PI / 2)) ** 1.7
}

function gazeAt(
  motion: JellyMotionPreset,
  { sway }: JellyPose,
  t: number,
  k: number,
  offset: Point = [0, 0],
): Point {
  const looks: Record<JellyMotionPreset['look'], () => Point> = {
    rest: () => [0, 0],
    wander: () => [12 * Math.sin(turn(t, 7.7) + 1), 7 * Math.sin(turn(t, 5.9) + 2) + 3],
    lean: () => [-2.4 * sway, 6 * Math.sin(turn(t, 6.3) + 2) + 4],
    ahead: () => [4 * Math.sin(turn(t, 8.1)), -6 - 4 * thrustAt(motion, t)],
  }
  const [x, y] = looks[motion.look]()
  const gaze: Point = [(x + offset[0]) * k, (y + offset[1]) * k]
  // Limits the pupil's shift to 21 units and keeps its direction: (18, 24) is 30 long and becomes
  // (12.6, 16.8). For a zero gaze the quotient is infinite, and `min` turns it into 1.
  const shorten = Math.min(1, 21 / Math.hypot(...gaze))
  return [gaze[0] * shorten, gaze[1] * shorten]
}

/** One blink in 4.7 s at an uneven moment, now and then a double one. */
function isBlinking(t: number) {
  const cycle = Math.floor(t / 4.7)
  // The hash delays the blink by up to 1.9 s. Even a second blink ends by 4.4 s, so none is cut
  // off by the next cycle.
  const within = t - 4.7 * cycle - 1.9 * hash01(cycle)
  return (within > 2 && within < 2.13) || (hash01(cycle + 0.5) > 0.62 && within > 2.4 && within < 2.5)
}

function hash01(x: number) {
  const value = Math.sin(127.1 * x) * 43758.5453
  return value - Math.floor(value)
}

function turn(t: number, period: number) {
  return (2 * Math.PI * t) / period
}

export interface Segment {
  len: number
  ang: number
}

export function segmentsOf(points: readonly Point[]): Segment[] {
  return points.slice(1).map(([x, y], i) => {
    const [dx, dy] = [x - points[i]![0], y - points[i]![1]]
    return { len: Math.hypot(dx, dy), ang: Math.atan2(dy, dx) }
  })
}

/** Lays the segments end to end, each turned away from its rest direction; `u` runs from root to tip. */
export function walk(root: Point, segments: readonly Segment[], bend: (u: number) => number): Point[] {
  // `x` and `y` add up from segment to segment, so the order counts. The bend is added to each
  // segment's own rest angle and isn't passed on to the next. The first `u` is 1 / n, not 0.
  let [x, y] = root
  return [
    root,
    ...segments.map(({ len, ang }, i): Point => {
      const direction = ang + bend((i + 1) / segments.length)
      x += len * Math.cos(direction)
      y += len * Math.sin(direction)
      return [x, y]
    }),
  ]
}

export function catmullRomPath(points: readonly Point[]): string {
  // Indexes past either end give the end point again, so the first and last pieces have the
  // neighbour they need.
  const at = (i: number) => points[Math.min(Math.max(i, 0), points.length - 1)]!
  const write = (x: number, y: number) => `${x.toFixed(1)} ${y.toFixed(1)}`
  let path = `M${write(...at(0))}`
  for (let i = 0; i < points.length - 1; i++) {
    // Each control point lies a sixth of the distance between the neighbours away. For x values 0,
    // 30 and 60, the last piece has its controls at 40 and 55.
    const [p0, p1, p2, p3] = [at(i - 1), at(i), at(i + 1), at(i + 2)]
    path += `C${write(p1[0] + (p2[0] - p0[0]) / 6, p1[1] + (p2[1] - p0[1]) / 6)} ${write(
      p2[0] - (p3[0] - p1[0]) / 6,
      p2[1] - (p3[1] - p1[1]) / 6,
    )} ${write(...p2)}`
  }
  return path
}

/**
 * Two half circles, because SVG omits an arc that ends where it starts.
 */
function circlePath(cx: number, cy: number, r: number) {
  return `M${(cx - r).toFixed(1)} ${cy.toFixed(1)}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`
}
