/*
 * Paints one frame of the figure on a canvas in a single colour. The pose comes from
 * `evaluateJellyFrame`, and the body's matrix then carries glass, tentacles, bell, face, arms and
 * their props. World props follow after that matrix is undone. The caller clears the canvas and
 * sets the scale beforehand, and the order of the layers matters because later ones cover earlier
 * ones.
 */
import type { JellyArm, JellyLook } from '../internal/JellyStateSpec'
import { poseJellyArm } from '../internal/poseJellyArm'
import {
  JELLY_BELL_CLIP,
  JELLY_BELL_PATH,
  JELLY_GLASS_BOUNDS,
  JELLY_GLASS_PATH,
  JELLY_LIDS_PATH,
  JELLY_MIRROR,
  JELLY_SMILE_PATH,
  JELLY_WINK_PATH,
} from '../jellyArtwork'
import { evaluateJellyFrame, JELLY_TENTACLE_RIGS } from '../jellyMotion'
import { bodyMatrix } from '../jellyPlayback'
import { drawProps } from './drawProps'

type Context = OffscreenCanvasRenderingContext2D

const SECOND_EYE_OFFSET = { e: 246 }

/** `drawJelly` knows no cutouts, custom bodies or arms behind the bell. */
export function canDrawOnCanvas({ custom, occludeBell, occludeTent, arms = [] }: JellyLook): boolean {
  // Without arms, `every` is true, so a plain look qualifies.
  return !custom && !occludeBell && !occludeTent && arms.every(({ layer }) => layer === 'over')
}

/** One frame in artwork units, as `JellyFigure` shows it. */
export function drawJelly(context: Context, look: JellyLook, color: string, t: number, intensity: number) {
  // The bias is added to the gaze before its length is limited, so it can't push the pupil further
  // than 21 units.
  const frame = evaluateJellyFrame(look.program, t, intensity, look.pupilBias)
  Object.assign(context, { fillStyle: color, strokeStyle: color, lineCap: 'round', lineJoin: 'round' })

  context.save()
  context.transform(...bodyMatrix(frame.body))

  drawGlass(context)
  JELLY_TENTACLE_RIGS.forEach((rig, index) => {
    // An arm can take the place of a tentacle: `hide` is an index in the order of the rigs.
    if (look.arms?.some(({ hide }) => hide === index)) return
    const { d, cx, cy } = frame.tentacles[index]!
    drawLimb(context, d, rig.w, [cx, cy], rig.ballR)
  })
  drawBell(context)
  drawEyes(context, look, frame)
  if (look.mouth === 'smile') context.fill(new Path2D(JELLY_SMILE_PATH))
  for (const arm of look.arms ?? []) drawArm(context, arm, t, intensity)
  drawProps(context, look.props, t)
  context.restore()

  // After `restore`, so these props stay put while the body sways and bobs.
  drawProps(context, look.worldProps, t)
}

function drawArm(context: Context, arm: JellyArm, t: number, intensity: number) {
  const { d, tipX, tipY, attachTransform, pointD } = poseJellyArm(arm, t, intensity)
  drawLimb(context, d, arm.w, [tipX, tipY], arm.ball ?? 0)
  if (arm.point) {
    const fingertip = new Path2D(pointD)
    context.fill(fingertip)
    // The outline is centred on the edge, so it thickens the fingertip by 6 units all round and
    // rounds its corners.
    context.lineWidth = 12
    context.stroke(fingertip)
  }
  drawProps(context, arm.attach, t, attachTransform)
}

function drawEyes(
  context: Context,
  { face, hideEye }: JellyLook,
  { blink, eyeD }: ReturnType<typeof evaluateJellyFrame>,
) {
  const eyes = new Path2D()
  const eye = new Path2D(eyeD)
  // This face winks all the time with one eye. Only the other can blink, by showing the mirrored
  // wink, or be left out with `hideEye`.
  if (face === 'default') {
    const wink = new Path2D(JELLY_WINK_PATH)
    context.fill(wink)
    if (hideEye) return
    if (blink) eyes.addPath(wink, JELLY_MIRROR)
    else eyes.addPath(eye)
  } else if (face === 'sleep' || blink) {
    eyes.addPath(new Path2D(JELLY_LIDS_PATH))
  } else {
    eyes.addPath(eye)
    // The same path again, 246 units to the right, so both eyes look the same way.
    eyes.addPath(eye, SECOND_EYE_OFFSET)
  }
  // The eye's path also contains the pupil's circle. With the even-odd rule a pupil inside the
  // outline stays open instead of being filled.
  context.fill(eyes, 'evenodd')
}

/** Drawn first: it is faded by erasing. */
function drawGlass(context: Context) {
  const glass = new Path2D(JELLY_GLASS_PATH)
  const fade = context.createLinearGradient(0, JELLY_GLASS_BOUNDS.top, 0, JELLY_GLASS_BOUNDS.bottom)
  fade.addColorStop(0, 'rgb(0 0 0 / 0.34)')
  fade.addColorStop(1, 'rgb(0 0 0 / 0.08)')
  context.fill(glass)
  context.save()
  // Keeps what is already there in proportion to the gradient's opacity, so its black never shows.
  // It also erases everything outside the glass, and anything painted earlier would be lost or
  // faded.
  context.globalCompositeOperation = 'destination-in'
  context.fillStyle = fade
  context.fill(glass)
  context.restore()
}

function drawLimb(context: Context, d: string, width: number, [x, y]: [number, number], ballRadius: number) {
  context.lineWidth = width
  context.stroke(new Path2D(d))
  // Starts a new path, or the balls of earlier limbs would be filled again. A radius of 0 leaves
  // the limb without a ball.
  context.beginPath()
  context.arc(x, y, ballRadius, 0, 2 * Math.PI)
  context.fill()
}

function drawBell(context: Context) {
  const { x, y, width, height } = JELLY_BELL_CLIP
  // The clip would cut off all later layers if it weren't undone by `restore`.
  context.save()
  context.beginPath()
  context.rect(x, y, width, height)
  context.clip()
  context.fill(new Path2D(JELLY_BELL_PATH))
  context.restore()
}
