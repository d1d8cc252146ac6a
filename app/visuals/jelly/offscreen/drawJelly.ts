import type { JellyLook } from '../internal/JellyStateSpec'
import { poseJellyArm } from '../internal/poseJellyArm'
import {
  JELLY_BELL_CLIP,
  JELLY_BELL_PATH,
  JELLY_GLASS_BOUNDS,
  JELLY_GLASS_PATH,
  JELLY_MIRROR,
  JELLY_SMILE_PATH,
  JELLY_WINK_PATH,
} from '../jellyArtwork'
import { evaluateJellyFrame, JELLY_TENTACLE_RIGS } from '../jellyMotion'
import { bodyMatrix } from '../jellyPlayback'

type Context = OffscreenCanvasRenderingContext2D

/** Whether the look is only a body with bare arms, which is all that `drawJelly` knows. */
export function isBareLook({ face, props, worldProps, custom, hideEye, arms = [] }: JellyLook): boolean {
  const hasBareArms = arms.every(({ point, attach }) => !point && !attach)
  return face === 'default' && !props.length && !worldProps && !custom && !hideEye && hasBareArms
}

/** One frame in artwork units, as `JellyFigure` shows it. */
export function drawJelly(context: Context, look: JellyLook, color: string, t: number, intensity: number) {
  const frame = evaluateJellyFrame(look.program, t, intensity, look.pupilBias)
  Object.assign(context, { fillStyle: color, strokeStyle: color, lineCap: 'round', lineJoin: 'round' })

  context.transform(...bodyMatrix(frame.body))

  drawGlass(context)
  JELLY_TENTACLE_RIGS.forEach((rig, index) => {
    if (look.arms?.some(({ hide }) => hide === index)) return
    const { d, cx, cy } = frame.tentacles[index]!
    drawLimb(context, d, rig.w, [cx, cy], rig.ballR)
  })
  for (const arm of look.arms ?? []) {
    const { d, tipX, tipY } = poseJellyArm(arm, t, intensity)
    drawLimb(context, d, arm.w, [tipX, tipY], arm.ball ?? 0)
  }
  drawBell(context)

  const wink = new Path2D(JELLY_WINK_PATH)
  context.fill(wink)
  if (frame.blink) {
    const closedEye = new Path2D()
    closedEye.addPath(wink, JELLY_MIRROR)
    context.fill(closedEye)
  } else {
    context.fill(new Path2D(frame.eyeD), 'evenodd')
  }
  if (look.mouth === 'smile') context.fill(new Path2D(JELLY_SMILE_PATH))
}

/** Drawn first: it is faded by erasing. */
function drawGlass(context: Context) {
  const glass = new Path2D(JELLY_GLASS_PATH)
  const fade = context.createLinearGradient(0, JELLY_GLASS_BOUNDS.top, 0, JELLY_GLASS_BOUNDS.bottom)
  fade.addColorStop(0, 'rgb(0 0 0 / 0.34)')
  fade.addColorStop(1, 'rgb(0 0 0 / 0.08)')
  context.fill(glass)
  context.save()
  context.globalCompositeOperation = 'destination-in'
  context.fillStyle = fade
  context.fill(glass)
  context.restore()
}

function drawLimb(context: Context, d: string, width: number, [x, y]: [number, number], ballRadius: number) {
  context.lineWidth = width
  context.stroke(new Path2D(d))
  context.beginPath()
  context.arc(x, y, ballRadius, 0, 2 * Math.PI)
  context.fill()
}

function drawBell(context: Context) {
  const { x, y, width, height } = JELLY_BELL_CLIP
  context.save()
  context.beginPath()
  context.rect(x, y, width, height)
  context.clip()
  context.fill(new Path2D(JELLY_BELL_PATH))
  context.restore()
}
