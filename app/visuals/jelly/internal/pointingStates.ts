/*
 * Builds the states in which one or two arms point at something. An arm's resting points and
 * offset yield its jabbing sway and the burst of strokes before its fingertip; both read the same
 * 4.4 s cycle, so the flash coincides with the jab. The burst is computed once for the resting
 * hand and travels with it as the arm's attachment.
 */
import type { Point } from '../jellyMotion'
import { bump, clamp01, phase, wave } from './accents'
import type { JellyArm, JellyProp, JellyStateSpec } from './JellyStateSpec'
import { JELLY_HELD_PROGRAM } from './motionPrograms'
import { line, mirrored, stroked } from './shapes'

const FINGERTIP = 58

/** "There, right there": two jabs in 4.4 seconds; a second arm follows a quarter later. */
const jabSway = (side: number, offset: number) => (t: number) => {
  // With offset 0 the jabs fall at 2.2 s and 0.62 * 4.4 = 2.73 s; with 0.25 at 3.3 s and 3.83 s,
  // when the first arm has finished. An offset of 0.38 or more would push the second jab past the
  // end of the cycle.
  const p = phase(t, 4.4)
  return side * (0.05 * wave(t, 2.6) + 0.16 * (bump(p, 0.5 + offset, 0.05) + bump(p, 0.62 + offset, 0.05)))
}

/** Three strokes that flash before the fingertip with each jab. */
function jabBurst(points: readonly Point[], offset: number): JellyProp[] {
  // Needs at least two points, as the last two give the direction. For the right arm, from (752,
  // 637) to (786, 610), the fingertip lands 58 units further on, at (831.4, 573.9).
  const [before, tip] = points.slice(-2) as [Point, Point]
  const direction = Math.atan2(tip[1] - before[1], tip[0] - before[0])
  const along = (angle: number, from: Point, length: number): Point => [
    round(from[0] + length * Math.cos(angle)),
    round(from[1] + length * Math.sin(angle)),
  ]
  const fingertip = along(direction, tip, FINGERTIP)
  return [direction - 0.55, direction, direction + 0.55].map((angle) =>
    stroked(line(along(angle, fingertip, 28), along(angle, fingertip, 60)), 15, (t) => {
      const p = phase(t, 4.4)
      // The flashes are wider than the jabs and overlap, so their sum can exceed 1.
      return { opacity: clamp01(bump(p, 0.5 + offset, 0.09) + bump(p, 0.62 + offset, 0.09)) }
    }),
  )
}

/**
 * Has to stand above `pointingStates`, whose construction calls `jabBurst` while the module loads.
 */
const round = (value: number) => Math.round(value * 10) / 10

/**
 * Tentacles 0 to 2 are on the left and 3 to 5 on the right; the sign makes an arm that reaches
 * outwards jab upwards on either side.
 */
function pointingArm(hide: number, pts: readonly Point[], offset = 0, bendPow = 1.5): JellyArm {
  return {
    hide,
    pts,
    w: 36,
    point: FINGERTIP,
    layer: 'over',
    sway: jabSway(hide < 3 ? 1 : -1, offset),
    bendPow,
    attach: jabBurst(pts, offset),
  }
}

/**
 * The still at 2.2 s is the middle of the cycle and the peak of the first jab.
 */
const base = {
  program: JELLY_HELD_PROGRAM,
  face: 'default' as const,
  mouth: 'smile' as const,
  props: [],
  freezeT: 2.2,
}

const LEFT: Point[] = [
  [137.8, 508],
  [142, 552],
  [140, 596],
  [122, 634],
  [86, 656],
  [42, 655],
  [2, 637],
  [-32, 610],
]
const RIGHT: Point[] = [
  [616, 508],
  [612, 552],
  [614, 596],
  [632, 634],
  [668, 656],
  [712, 655],
  [752, 637],
  [786, 610],
]
const UP: Point[] = [
  [616, 508],
  [612, 550],
  [620, 592],
  [650, 624],
  [690, 636],
  [726, 622],
  [750, 588],
  [762, 544],
  [764, 498],
]
const DOWN: Point[] = [
  [137.8, 508],
  [142, 550],
  [134, 592],
  [112, 622],
  [82, 642],
  [50, 656],
  [26, 676],
  [14, 708],
]
const HIGH_OF_TWO: Point[] = [
  [616, 508],
  [612, 548],
  [622, 584],
  [650, 604],
  [684, 606],
  [716, 592],
  [744, 568],
  [768, 536],
]
/**
 * Starts at the root of tentacle 4. Mirrored, the start is 753.8 - 522.8 = 231, at the root of
 * tentacle 1.
 */
const LOW_OF_TWO: Point[] = [
  [522.8, 508],
  [526, 552],
  [522, 596],
  [532, 634],
  [562, 656],
  [600, 666],
  [642, 668],
  [686, 666],
  [726, 660],
]

export const pointingStates: JellyStateSpec[] = [
  {
    ...base,
    key: 'pointing-left',
    label: 'Pointing left',
    blurb:
      'One arm straight out to the left, held on target with a double "right there" jab; the eye follows the point.',
    pupilBias: [-17, 4],
    viewBox: '-150 -48 964 978',
    arms: [pointingArm(0, LEFT)],
  },
  {
    ...base,
    key: 'pointing-right',
    label: 'Pointing right',
    blurb: 'The mirror point — right arm out, same held jab, pupil peering right.',
    pupilBias: [17, 4],
    viewBox: '-60 -48 964 978',
    arms: [pointingArm(5, RIGHT)],
  },
  {
    ...base,
    key: 'pointing-up',
    label: 'Pointing up',
    blurb: 'Arm raised past the bell — "up there" — reaching a little higher on each jab, eyes up after it.',
    pupilBias: [10, -18],
    arms: [pointingArm(5, UP)],
  },
  {
    ...base,
    key: 'pointing-down',
    label: 'Pointing down',
    blurb: 'An arm arched out and hooked over — "down there" — held still while the tentacles keep drifting.',
    pupilBias: [-10, 17],
    arms: [pointingArm(0, DOWN, 0, 1.3)],
  },
  {
    ...base,
    key: 'pointing-two-right',
    label: 'Pointing at two (right)',
    blurb:
      'Both right-side tentacles up and out — a fan of two fingertips at two targets, jabbing one after the other.',
    pupilBias: [16, -2],
    viewBox: '-60 -48 980 978',
    arms: [pointingArm(5, HIGH_OF_TWO), pointingArm(4, LOW_OF_TWO, 0.25)],
  },
  {
    ...base,
    key: 'pointing-two-left',
    label: 'Pointing at two (left)',
    blurb: 'The mirror pair — two fingertips fanned at two targets on the left, alternating jabs.',
    pupilBias: [-16, -2],
    viewBox: '-166 -48 980 978',
    arms: [pointingArm(0, mirrored(HIGH_OF_TWO)), pointingArm(1, mirrored(LOW_OF_TWO), 0.25)],
  },
]
