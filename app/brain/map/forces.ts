/*
 * Works out the numbers behind the map's layout and applies two forces of its own. Sizes and
 * degrees become charges, link lengths and link strengths, while the node count decides how long
 * the simulation warms up and how fast it cools. The two forces change only velocities and leave
 * the actual move to the simulation. Maps above `collideMaxNodes` get the fewest warm-up ticks,
 * cool faster and skip collisions.
 */
import { brainLabelBudget, brainLabelFontSize } from './labels/labelSizes'
import { BRAIN_GRAPH_TUNING, type BrainGraphTuning } from './tuning'

const FASTEST_ALPHA_DECAY = 0.2

interface Body {
  x: number
  y: number
  vx: number
  vy: number
  radius: number
  weight: number
  /** Reserves space for a label. */
  named: boolean
}

export const brainNodeCharge = (radius: number, tuning = BRAIN_GRAPH_TUNING) =>
  tuning.charge * Math.max(1, radius / tuning.radiusMin) ** tuning.chargeSizeGain

export const brainLinkDistance = (sourceRadius: number, targetRadius: number, tuning = BRAIN_GRAPH_TUNING) =>
  sourceRadius + targetRadius + tuning.linkRest

export function brainLinkStrength(sourceDegree: number, targetDegree: number, tuning = BRAIN_GRAPH_TUNING) {
  if (!tuning.linkDegreeNormalised) return tuning.linkStrength
  // The smaller degree counts, so a leaf keeps its full pull towards a hub of 40 links, while a
  // link between nodes of degree 10 and 40 gets a tenth.
  return tuning.linkStrength / Math.max(1, Math.min(sourceDegree, targetDegree))
}

/** The warm-up blocks the main thread, so large graphs get fewer ticks. */
export function brainWarmupTicks(count: number, tuning = BRAIN_GRAPH_TUNING) {
  // A single node has no pairs, and the division below would give infinity.
  if (count < 2) return 0
  if (count > tuning.collideMaxNodes) return tuning.warmupTicksMin
  // Cost grows with the number of pairs: 100 nodes make 4950, so a budget of 990,000 would afford
  // 200 ticks before the limits apply.
  const affordable = Math.floor(tuning.warmupPairBudget / ((count * (count - 1)) / 2))
  return Math.min(tuning.warmupTicksMax, Math.max(tuning.warmupTicksMin, affordable))
}

/** Each tick of a large map takes long, but it needs only a few after the warm-up. */
export function brainAlphaDecay(count: number, tuning = BRAIN_GRAPH_TUNING) {
  // Twice the limit gives four times the decay, up to the cap.
  const haste = Math.max(1, count / tuning.collideMaxNodes) ** 2
  return Math.min(FASTEST_ALPHA_DECAY, tuning.alphaDecay * haste)
}

/** The number of nodes with space reserved for a label. */
export const brainNamedCount = (count: number, tuning = BRAIN_GRAPH_TUNING) =>
  tuning.reserveNamesForEveryone ? count : brainLabelBudget(tuning.labelBudgetZoomFloor + 0.1, count, tuning)

export function brainCollisionBox(
  { radius, weight, named }: Pick<Body, 'radius' | 'weight' | 'named'>,
  tuning = BRAIN_GRAPH_TUNING,
) {
  if (!named) return { halfW: radius + tuning.collar, halfH: radius + tuning.collar, offsetY: 0 }
  // The label hangs below the disc, so the box grows downwards only. Radius 10 and a strip of 16
  // give halfH 18 and offsetY 8, which spans from -10 to 26 around the node.
  const strip = brainLabelFontSize(weight, tuning) * tuning.labelLine + tuning.labelGap
  return {
    halfW: Math.max(radius, tuning.labelCollideWidth / 2),
    halfH: radius + strip / 2,
    offsetY: strip / 2,
  }
}

/** Pushes overlapping boxes apart, along the axis on which they overlap least. */
export function collide(bodies: Body[], tuning: BrainGraphTuning) {
  if (bodies.length > tuning.collideMaxNodes) return
  // Sweep and prune along the x axis.
  const boxes = bodies
    .map((body) => {
      const { halfW, halfH, offsetY } = brainCollisionBox(body, tuning)
      return { body, halfW, halfH, x: body.x, y: body.y + offsetY, left: body.x - halfW }
    })
    .sort((one, other) => one.left - other.left)
  // Each of the two bodies takes half of the push.
  const share = tuning.collideStrength / 2

  for (let index = 0; index < boxes.length; index++) {
    const one = boxes[index]!
    // Boxes are sorted by their left edge, so the first one that starts beyond this ends the inner
    // loop.
    const end = one.x + one.halfW + tuning.nodeGap
    for (let next = index + 1; next < boxes.length && boxes[next]!.left < end; next++) {
      const other = boxes[next]!
      const dx = other.x - one.x
      const wide = one.halfW + other.halfW + tuning.nodeGap
      const overlapX = wide - Math.abs(dx)
      const dy = other.y - one.y
      const tall = one.halfH + other.halfH + tuning.nodeGap
      const overlapY = tall - Math.abs(dy)
      if (overlapX <= 0 || overlapY <= 0) continue

      // Compares shares, not pixels: an overlap of 20 in 100 across and 12 in 40 down gives 0.2
      // against 0.3, so the push goes sideways.
      if (overlapX / wide < overlapY / tall) {
        const push = (dx < 0 ? -overlapX : overlapX) * share
        one.body.vx -= push
        other.body.vx += push
      } else {
        // Boxes with the same centre end up here with dy 0, and the other one is pushed down, so
        // they still separate.
        const push = (dy < 0 ? -overlapY : overlapY) * share
        one.body.vy -= push
        other.body.vy += push
      }
    }
  }
}

export function pullToOrigin(bodies: Body[], strength: number) {
  for (const body of bodies) {
    body.vx -= body.x * strength
    body.vy -= body.y * strength
  }
}
