/*
 * Binds a drawn mascot to its spec: finds the moving SVG elements once, then rewrites their
 * attributes for a given time and intensity. The body's own movement isn't applied here but handed
 * back in the frame. Elements and spec entries are matched by position or by an index in a data
 * attribute, so the markup must be drawn from the same spec, and a new drawing needs a new call.
 */
import { evaluateJellyFrame } from '../jellyMotion'
import type { JellyLook, JellyProp, JellyPropFrame } from './JellyStateSpec'
import { poseJellyArm } from './poseJellyArm'

/** Returns a function that updates the animated parts to a given time. */
export function paintJelly(svg: SVGSVGElement, spec: JellyLook) {
  const all = (kind: string) => [...svg.querySelectorAll<SVGElement>(`[data-jelly="${kind}"]`)]
  const [tentacles, eyes, closed] = [all('tentacle'), all('eye'), all('closed')]
  const [parts, worldParts] = [all('parts'), all('world')].map(([group]) => [...(group?.children ?? [])])
  const [drawnArms, carried] = [all('arm'), all('carried')]
  const cutouts = all('cutout')
  const arms = armsFromBack(spec)
  // Assumes that the markup starts with the eyes shown and the lids hidden; the display is touched
  // only when the blink changes.
  let isBlinking = false

  return (t: number, intensity: number) => {
    const frame = evaluateJellyFrame(spec.program, t, intensity, spec.pupilBias)

    for (const group of tentacles) {
      const { d, cx, cy } = frame.tentacles[Number(group.dataset.rig)]!
      group.firstElementChild!.setAttribute('d', d)
      moveTo(group.lastElementChild!, cx, cy)
    }
    for (const eye of eyes) eye.setAttribute('d', frame.eyeD)
    if (frame.blink !== isBlinking) {
      isBlinking = frame.blink
      for (const eye of eyes) eye.style.display = isBlinking ? 'none' : ''
      for (const lid of closed) lid.style.display = isBlinking ? '' : 'none'
    }

    // `drawnArms` and `carried` are in document order, so the markup has to list the arms as
    // `armsFromBack` does.
    arms.forEach((arm, i) => {
      const pose = poseJellyArm(arm, t, intensity)
      const [limb, tip] = drawnArms[i]!.children
      limb!.setAttribute('d', pose.d)
      if (arm.ball) moveTo(tip!, pose.tipX, pose.tipY)
      else if (arm.point) tip!.setAttribute('d', pose.pointD)
      const held = carried[i]!
      held.setAttribute('transform', pose.attachTransform)
      paintParts(arm.attach, held.children, t)
    })

    // The frames are kept because a cut-out moves with the prop it names, which must be evaluated
    // first.
    const frames = paintParts(spec.props, parts!, t)
    paintParts(spec.worldProps, worldParts!, t)
    for (const cutout of cutouts) {
      const followed = cutout.dataset.follow
      // `followed` is a string, so the index "0" passes this test too.
      if (followed) paint(cutout, frames[Number(followed)])
    }
    return frame
  }
}

/** As they are drawn: those beneath the bell come first. */
export const armsFromBack = ({ arms = [] }: JellyLook) => [
  ...arms.filter(({ layer }) => !layer),
  ...arms.filter(({ layer }) => layer),
]

function paintParts(parts: JellyProp[] = [], elements: ArrayLike<Element>, t: number) {
  return parts.map(({ anim }, i) => {
    const frame = anim?.(t)
    paint(elements[i], frame)
    return frame
  })
}

/**
 * A field left out of the frame keeps its last value on the element, so an `anim` should return
 * the same fields at any time.
 */
function paint(element: Element | undefined, frame: JellyPropFrame | undefined) {
  if (!element || !frame) return
  if (frame.transform !== undefined) element.setAttribute('transform', frame.transform)
  if (frame.opacity !== undefined) element.setAttribute('opacity', frame.opacity.toFixed(3))
  if (frame.d !== undefined) element.setAttribute('d', frame.d)
}

function moveTo(circle: Element, x: number, y: number) {
  circle.setAttribute('cx', x.toFixed(1))
  circle.setAttribute('cy', y.toFixed(1))
}
