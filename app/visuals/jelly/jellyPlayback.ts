/*
 * Samples the body's motion ahead of time and hands it to the Web Animations API as matrices. A
 * short ramp grows from stillness into the motion, and an endless loop takes over at the very pose
 * where the ramp ends. The same poses, inverted, can hold an inner group still. Only the body
 * moves this way; tentacles and eye aren't part of these keyframes.
 */
import { type JellyMotionPreset, type JellyPose, jellyPoseAt } from './jellyMotion'

export interface ViewBox {
  minX: number
  minY: number
  w: number
  h: number
}

type Matrix = [a: number, b: number, c: number, d: number, e: number, f: number]

export const RAMP_SECONDS = 1.4
/** 90 seconds of motion, then two that lead back to where it began. */
const LOOP_SECONDS = 92

export function parseViewBox(text: string): ViewBox {
  // Expects numbers with single spaces between them. Missing ones become 0.
  const [minX = 0, minY = 0, w = 0, h = 0] = text.split(' ').map(Number)
  return { minX, minY, w, h }
}

/**
 * Lets the browser move the whole drawing, without a script per frame.
 * `counter`, a group inside it, gets the inverse motion and so stands still. Returns how to stop.
 */
export function playJellyMotion(
  element: Element,
  preset: JellyMotionPreset,
  box: ViewBox,
  size: number,
  start: number,
  rate: number,
  counter?: Element | null,
): () => void {
  const { ramp, loop, rampInv, loopInv } = bakeJellyKeyframes(preset, box, size, start)
  // The ramp's fill holds its last pose. The loop is created later and therefore overrides it as
  // soon as its delay is over.
  const play = (target: Element, first: Keyframe[], then: Keyframe[]) => [
    target.animate(first, { duration: RAMP_SECONDS * 1000, fill: 'forwards' }),
    target.animate(then, {
      duration: LOOP_SECONDS * 1000,
      delay: RAMP_SECONDS * 1000,
      iterations: Number.POSITIVE_INFINITY,
    }),
  ]
  const animations = play(element, ramp, loop)
  if (counter) animations.push(...play(counter, rampInv, loopInv))
  // The rate also scales the delay, so both parts stay joined: at 2 the ramp ends and the loop
  // starts after 0.7 s.
  for (const animation of animations) animation.playbackRate = rate
  return () => {
    for (const animation of animations) animation.cancel()
  }
}

export function bakeJellyKeyframes(preset: JellyMotionPreset, box: ViewBox, size: number, start: number) {
  const poses: { pose: JellyPose; offset: number }[] = []
  const loopStart = start + RAMP_SECONDS
  for (let i = 0; i < 900; i++)
    poses.push({ pose: jellyPoseAt(preset, loopStart + i / 10), offset: i / 10 / LOOP_SECONDS })
  const first = jellyPoseAt(preset, loopStart)
  const last = jellyPoseAt(preset, loopStart + 90)
  // The periods have no common end at 90 s, so the last two seconds mix the pose reached there
  // back into the first. Without them the figure would jump at each repeat.
  for (let j = 1; j < 20; j++)
    poses.push({ pose: blend(last, first, smoothstep(j / 20)), offset: (90 + j / 10) / LOOP_SECONDS })
  poses.push({ pose: first, offset: 1 })

  // 43 samples make 42 equal intervals. The last has full intensity at `loopStart`, which is the
  // loop's first pose.
  const ramp = Array.from({ length: 43 }, (_, i) =>
    jellyPoseAt(preset, start + (RAMP_SECONDS * i) / 42, smoothstep(i / 42)),
  )
  const moved = (pose: JellyPose) => matrixText(fitToPixels(bodyMatrix(pose), box, size))
  // The counter group lies inside the drawing, so its matrix stays in artwork units.
  const countered = (pose: JellyPose) => matrixText(inverse(bodyMatrix(pose)))
  return {
    ramp: ramp.map((pose) => ({ transform: moved(pose) })),
    rampInv: ramp.map((pose) => ({ transform: countered(pose) })),
    loop: poses.map(({ pose, offset }) => ({ transform: moved(pose), offset })),
    loopInv: poses.map(({ pose, offset }) => ({ transform: countered(pose), offset })),
  }
}

/**
 * Expects 0 to 1 and doesn't clamp. It starts and ends with no slope: 0.25 gives about 0.16, 0.5
 * gives 0.5.
 */
export const smoothstep = (x: number) => x * x * (3 - 2 * x)

function blend(from: JellyPose, to: JellyPose, weight: number): JellyPose {
  const mix = (key: keyof JellyPose) => from[key] + (to[key] - from[key]) * weight
  return { drift: mix('drift'), bob: mix('bob'), sway: mix('sway'), sc: mix('sc') }
}

/** Pulse about (377, 420), sway about (377, 250), then drift and bob. */
export function bodyMatrix({ drift, bob, sway, sc }: JellyPose): Matrix {
  const cos = Math.cos((sway * Math.PI) / 180)
  const sin = Math.sin((sway * Math.PI) / 180)
  // Shift after the pulse, measured from the sway's pivot. At `sc` 1 and no sway, `x` is -377 and
  // `y` -250, which the pivot added below cancels, leaving drift and bob.
  const x = 377 - 377 / sc - 377
  const y = 420 - 420 * sc - 250
  return [
    cos / sc,
    sin / sc,
    -sin * sc,
    cos * sc,
    377 + cos * x - sin * y + drift,
    250 + sin * x + cos * y + bob,
  ]
}

/** From artwork units to the pixels of a square element that shows the view box fitted and centred. */
function fitToPixels([a, b, c, d, e, f]: Matrix, { minX, minY, w, h }: ViewBox, size: number): Matrix {
  // A box of 800 by 400 in 400 pixels gets scale 0.5, `left` 0 and `top` 100. Rotation and pulse
  // keep their factors; only the shift is converted. The result counts from the element's top left
  // corner, so the transform origin has to be there.
  const scale = Math.min(size / w, size / h)
  const left = (size - w * scale) / 2 - minX * scale
  const top = (size - h * scale) / 2 - minY * scale
  return [a, b, c, d, scale * e + left - (a * left + c * top), scale * f + top - (b * left + d * top)]
}

function inverse([a, b, c, d, e, f]: Matrix): Matrix {
  // For a body matrix this is 1 up to rounding, since the pulse's width and height factors cancel.
  const det = a * d - b * c
  return [d / det, -b / det, -c / det, a / det, (c * f - d * e) / det, (b * e - a * f) / det]
}

const matrixText = (matrix: Matrix) =>
  `matrix(${matrix.map((value, i) => value.toFixed(i < 4 ? 6 : 4)).join(', ')})`
