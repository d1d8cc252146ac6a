/*
 * Runs the figure's animation in a worker on a canvas handed over by message. The scene has to
 * arrive first, as `play` needs the function made from it. Each later boolean restarts the frame
 * loop, which eases the motion in or out and ends by itself once the figure is still.
 */
import { JELLY_VIEW_BOX } from '../jellyArtwork'
import { parseViewBox, RAMP_SECONDS, smoothstep } from '../jellyPlayback'
import { drawJelly } from './drawJelly'
import { IDLE_LOOKS, type IdleLookKey } from './idleLooks'

export interface JellyScene {
  canvas: OffscreenCanvas
  state: IdleLookKey
  color: string
  speed: number
  /** Size of the view box in device pixels. It is centred. */
  side: number
}

/** Draws the next frame. Returns the remaining motion from 0 to 1. */
type DrawNext = (seconds: number, isMoving: boolean) => number

/**
 * After a pause the time since the last frame can be long. The limit keeps clock and ramp from
 * leaping on the first new frame.
 */
const LONGEST_STEP_SECONDS = 0.05

let drawNext: DrawNext
let isMoving = false
let drawnAt = 0
let frameRequest = 0

// The first message is the scene, later ones start or stop the motion.
addEventListener('message', ({ data }: MessageEvent<JellyScene | boolean>) => {
  if (typeof data === 'object') {
    drawNext = createFigure(data)
    return
  }
  isMoving = data
  // Drops the frame already requested. Otherwise two loops would run side by side after a quick
  // stop and start.
  cancelAnimationFrame(frameRequest)
  play()
})

function play() {
  const now = performance.now()
  const strength = drawNext(Math.min(LONGEST_STEP_SECONDS, (now - drawnAt) / 1000), isMoving)
  drawnAt = now
  // After a stop it goes on until the strength is 0, about 1.4 s from full motion.
  if (isMoving || strength > 0) frameRequest = requestAnimationFrame(play)
}

function createFigure({ canvas, state, color, speed, side }: JellyScene): DrawNext {
  const context = canvas.getContext('2d')!
  const look = IDLE_LOOKS[state]
  const { minX, minY, w, h } = parseViewBox(look.viewBox ?? JELLY_VIEW_BOX)
  const scale = side / Math.max(w, h)

  // A random start keeps several figures from moving in step.
  let clock = Math.random() * 40
  let ramp = 0

  return (seconds, isMoving) => {
    // Counts real seconds, not `speed`: a step of 0.05 s changes it by about 0.036. A reversal
    // continues from the current strength.
    ramp = Math.min(1, Math.max(0, ramp + (isMoving ? seconds : -seconds) / RAMP_SECONDS))
    clock += seconds * speed
    context.resetTransform()
    context.clearRect(0, 0, canvas.width, canvas.height)
    context.translate(canvas.width / 2, canvas.height / 2)
    context.scale(scale, scale)
    // Puts the middle of the view box on the middle of the canvas.
    context.translate(-minX - w / 2, -minY - h / 2)
    drawJelly(context, look, color, clock, smoothstep(ramp))
    return ramp
  }
}
