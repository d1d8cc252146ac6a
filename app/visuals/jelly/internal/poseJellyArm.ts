/*
 * Bends an arm's resting curve to its sway at a given time and reports the limb's path, the tip,
 * the fingertip and the transform for what the hand holds. With an intensity of 0 the arm takes
 * its resting shape.
 */
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import { catmullRomPath, type Point, segmentsOf, walk } from '../jellyMotion'
import { rotate, translate } from './accents'
import type { JellyArm } from './JellyStateSpec'

export interface JellyArmPose {
  d: string
  tipX: number
  tipY: number
  /** Carries what the hand holds from where the tip rests to where it is. */
  attachTransform: string
  /** The fingertip, if the arm has one. */
  pointD: string
}

/**
 * Keyed by the arm object, so its points must not be changed in place afterwards.
 */
const restSegments = memoizeByObject(({ pts }: JellyArm) => segmentsOf(pts))

export function poseJellyArm(arm: JellyArm, t: number, intensity: number): JellyArmPose {
  const segments = restSegments(arm)
  const sway = arm.sway(t) * intensity
  const points = walk(arm.pts[0]!, segments, (u) => sway * u ** (arm.bendPow ?? 1.2))
  const [tipX, tipY] = points.at(-1)!
  const [restX, restY] = arm.pts.at(-1)!
  const angle = segments.at(-1)!.ang + sway
  // SVG applies the right-hand transform first: a turn around the resting tip, then the shift.
  return {
    d: catmullRomPath(points),
    tipX,
    tipY,
    attachTransform: `${translate(tipX - restX, tipY - restY)} ${rotate((sway * 180) / Math.PI, [restX, restY])}`,
    pointD: arm.point ? fingertip([tipX, tipY], angle, arm.w / 2, arm.point) : '',
  }
}

/**
 * A triangle whose base spans the limb's width: for angle 0 and a tip at (0, 0), 18 and 58 give
 * (0, 18), (58, 0) and (0, -18).
 */
function fingertip([x, y]: Point, angle: number, half: number, length: number) {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const corners = [
    [x - half * sin, y + half * cos],
    [x + length * cos, y + length * sin],
    [x + half * sin, y - half * cos],
  ]
  return `M${corners.map((corner) => corner.map((value) => value.toFixed(1)).join(' ')).join('L')}Z`
}
