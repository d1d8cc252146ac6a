import type { Emphasis, MapNode } from '../scene'
import type { BrainGraphTuning } from '../tuning'
import { isNearView, toScreen, type Viewport } from '../viewport'
import { type Box, createBoxGrid } from './boxGrid'
import { brainLabelBudget } from './labelSizes'
import type { LabelText, Typesetter } from './typesetter'
import type { BrainLabelForm } from './wrapLabel'

export interface PlacedLabel {
  node: MapNode
  text: LabelText
  lines: string[]
  /** In screen pixels. */
  box: Box
  isFocus: boolean
  coversSpecks?: boolean
}

interface Frame {
  /** The most important first. */
  nodes: MapNode[]
  emphasis: Emphasis
  viewport: Viewport
  typeset: Typesetter
  tuning: BrainGraphTuning
}

/** Labels may cover discs smaller than this. Otherwise hubs on large maps would have no label. */
const SPECK_RADIUS_PX = 7
/** Space above a label, so that it isn't read as the label of the disc above. */
const HEADROOM_PX = 20
const SIDES = ['below', 'above'] as const
const SHORT_WORD_PX = { halfWidth: 20, height: 13 }

/** Places the largest label form that covers no disc or other label, in order of priority. */
export function placeLabels({ nodes, emphasis, viewport, typeset, tuning }: Frame): PlacedLabel[] {
  const { matchedIds, selectedId, hoveredId } = emphasis
  const { scale } = viewport
  const grid = createBoxGrid()
  const specks = createBoxGrid()
  const labels: PlacedLabel[] = []
  const visible = nodes.filter((node) => isNearView(node, viewport))

  for (const node of visible) {
    const { x, y } = toScreen(node, viewport)
    const reach = (node.radius + (node.id === selectedId ? tuning.collarSelected : 0)) * scale
    const obstacles = reach < SPECK_RADIUS_PX ? specks : grid
    obstacles.add({ left: x - reach, right: x + reach, top: y - reach, bottom: y + reach }, node.id)
  }

  const focus = visible.find(({ id }) => id === (hoveredId ?? selectedId))
  if (focus) place(labelOf(focus, typeset(focus).focusForm, 'below'))
  if (!matchedIds && scale < tuning.labelMinScale) return labels

  let budget = brainLabelBudget(scale, matchedIds?.size ?? nodes.length, tuning)
  for (const node of visible) {
    if (budget <= 0) break
    if (node === focus || matchedIds?.has(node.id) === false) continue
    if (isHemmedIn(node)) continue
    const free = findRoom(node)
    if (!free) continue
    place({ ...free, coversSpecks: !specks.isFree(free.box, node.id) })
    budget--
  }
  return labels

  function findRoom(node: MapNode) {
    for (const form of typeset(node).forms) {
      for (const side of SIDES) {
        const label = labelOf(node, form, side)
        if (hasRoom(label)) return label
      }
    }
  }

  /** Skips measuring titles that have no room even for a short word. */
  function isHemmedIn(node: MapNode) {
    const { x, y } = toScreen(node, viewport)
    const offset = node.radius * scale + tuning.labelGap
    const { halfWidth, height } = SHORT_WORD_PX
    return [y + offset, y - offset - height].every(
      (top) =>
        !hasRoom({ node, box: { left: x - halfWidth, right: x + halfWidth, top, bottom: top + height } }),
    )
  }

  function hasRoom({ node, box }: Pick<PlacedLabel, 'node' | 'box'>) {
    const isAbove = box.top < toScreen(node, viewport).y
    const room = isAbove ? { ...box, top: box.top - HEADROOM_PX } : box
    return grid.isFree(room, node.id) && (node.weight === 1 || specks.isFree(room, node.id))
  }

  function place(label: PlacedLabel) {
    grid.add(label.box)
    labels.push(label)
  }

  function labelOf(node: MapNode, { lines, width }: BrainLabelForm, side: 'below' | 'above'): PlacedLabel {
    const text = typeset(node)
    const isFocus = node === focus
    const { x, y } = toScreen(node, viewport)
    // The focus label is framed, and clears the ring around its disc.
    const ring = isFocus ? 5 : 0
    const halfWidth = width / 2 + tuning.labelPad * (isFocus ? 2 : 1)
    const height = text.lineHeight * lines.length + (isFocus ? tuning.labelPad * 2 : 0)
    const offset = (node.radius + ring) * scale + tuning.labelGap
    const top = side === 'below' ? y + offset : y - offset - height
    const bottom = top + height
    return { node, text, lines, isFocus, box: { left: x - halfWidth, right: x + halfWidth, top, bottom } }
  }
}
