import { BRAIN_GRAPH_TUNING } from '../tuning'

export const brainLabelFontSize = (weight: number, tuning = BRAIN_GRAPH_TUNING) =>
  tuning.labelFont + weight * tuning.labelFontGain

/** In screen pixels: however far the map is zoomed out, a node stays large enough to hit. */
export const brainHitRadius = (radius: number, collar: number, scale: number, tuning = BRAIN_GRAPH_TUNING) =>
  Math.max((radius + collar) * scale, tuning.hitMinPx)

/** How many labels a frame may draw. */
export function brainLabelBudget(scale: number, candidates: number, tuning = BRAIN_GRAPH_TUNING) {
  if (candidates <= tuning.labelAlwaysMax) return candidates
  const zoomedIn = Math.max(0, scale - tuning.labelBudgetZoomFloor)
  return Math.round(tuning.labelBudgetBase + zoomedIn * tuning.labelBudgetPerScale)
}
