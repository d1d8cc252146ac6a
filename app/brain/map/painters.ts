/*
 * Paints glows, links, discs and labels onto the canvas context it is handed, with colours from
 * the theme and opacity from each node's alpha and the emphasis. Positions pass through toScreen,
 * and disc radii are multiplied by the zoom to match. The painters set the alpha, colours and line
 * widths they need and leave them behind, so a new painter must set its own. The line dash is
 * different: the others rely on it being off.
 */
import type { PlacedLabel } from './labels/placeLabels'
import { type Emphasis, type MapLink, type MapNode, targetOpacity } from './scene'
import type { BrainGraphTheme } from './theme'
import type { BrainGraphTuning } from './tuning'
import { distance, type Point, toScreen, type Viewport } from './viewport'

/** Everything is painted in screen pixels, so that lines and letters keep their size at every zoom. */
export interface Painting {
  context: CanvasRenderingContext2D
  viewport: Viewport
  theme: BrainGraphTheme
  tuning: BrainGraphTuning
  emphasis: Emphasis
  /**
   * Must come from the clock of performance.now(), which buildScene uses for bornAt.
   */
  now: number
  /**
   * Replaces the growing pulse ring with one of fixed size.
   */
  isStill: boolean
}

/** How far a glow reaches, in radii of its disc. */
const GLOW_REACH = 4.5
/** `SUPERSEDES` links are short and would be invisible at the normal opacity. */
const SUPERSEDES_OPACITY = 0.85
/**
 * A disc of radius 6.5 loses its sheen below a zoom of about 0.92.
 */
const SMALLEST_SHEEN_PX = 6
const ARROW_PX = 5.5
const ARROW_SPREAD = Math.PI / 7

export function paintGlow(node: MapNode, { context, viewport, theme, emphasis }: Painting) {
  const isFocus = node.id === emphasis.selectedId || node.id === emphasis.hoveredId
  // The cube keeps the glow to well linked nodes: weight 0.5 gives 0.125 and is skipped, 0.7 gives
  // 0.343. A node dimmed to 0.15 loses its glow even at weight 1, unless it is the focus.
  const strength = isFocus ? 1 : node.weight ** 3 * node.alpha
  if (strength < 0.3) return
  const { x, y } = toScreen(node, viewport)
  const reach = node.radius * viewport.scale * GLOW_REACH
  context.globalAlpha = strength
  context.drawImage(theme.lighting.glow, x - reach, y - reach, reach * 2, reach * 2)
}

export function paintLink({ source, target, type }: MapLink, painting: Painting) {
  const { context, viewport, theme, tuning, emphasis } = painting
  const length = distance(source, target)
  // A link to itself has length 0, which would divide by zero below. NaN from an unplaced node
  // ends here too.
  if (!length) return
  const supersedes = type === 'SUPERSEDES'
  const along = (reach: number) =>
    toScreen(
      {
        x: source.x + ((target.x - source.x) * reach) / length,
        y: source.y + ((target.y - source.y) * reach) / length,
      },
      viewport,
    )
  const start = along(source.radius + tuning.linkInset)
  // Two discs of radius 10 at a distance of 100 get a line from 12 to 88, or to 85 where an arrow
  // needs more room.
  const end = along(length - target.radius - (supersedes ? tuning.linkArrowInset : tuning.linkInset))

  const ends = [source.id, target.id]
  const focusId = emphasis.selectedId ?? emphasis.hoveredId
  // Both ends must be fully opaque, so during a search the link from the focus to an unmatched
  // node stays plain.
  const isEmphasised =
    ends.some((id) => id === focusId) && ends.every((id) => targetOpacity(id, emphasis, tuning) === 1)
  const plainColor = isEmphasised ? theme.emphasis : theme.link

  const restOpacity = supersedes ? SUPERSEDES_OPACITY : tuning.linkRestOpacity

  // The fainter end decides: a node at 0.15 leaves an ordinary link at 0.15 × 0.38 = 0.057.
  context.globalAlpha = isEmphasised ? 1 : Math.min(source.alpha, target.alpha) * restOpacity
  context.lineWidth = isEmphasised ? 1.6 : 1
  context.strokeStyle = supersedes ? theme.supersedes : plainColor
  if (supersedes) context.setLineDash([5, 3])
  context.beginPath()
  context.moveTo(start.x, start.y)
  context.lineTo(end.x, end.y)
  context.stroke()
  if (!supersedes) return
  // Otherwise later links and rings would be dashed as well.
  context.setLineDash([])
  paintArrowhead(context, end, Math.atan2(target.y - source.y, target.x - source.x))
}

function paintArrowhead(context: CanvasRenderingContext2D, tip: Point, angle: number) {
  // Takes the colour from the line just drawn; its alpha still applies too.
  context.fillStyle = context.strokeStyle
  context.beginPath()
  context.moveTo(tip.x, tip.y)
  for (const side of [angle - ARROW_SPREAD, angle + ARROW_SPREAD]) {
    context.lineTo(tip.x - Math.cos(side) * ARROW_PX, tip.y - Math.sin(side) * ARROW_PX)
  }
  // Filling closes the path, so the tip and two corners are enough.
  context.fill()
}

export function paintNode(
  node: MapNode,
  { context, viewport, theme, tuning, emphasis, now, isStill }: Painting,
) {
  const { x, y } = toScreen(node, viewport)
  const isSelected = node.id === emphasis.selectedId

  // The gap is in graph units and grows with the zoom, while ring's line width stays in pixels.
  function circle(gap: number, opacity: number) {
    context.globalAlpha = node.alpha * opacity
    context.beginPath()
    context.arc(x, y, (node.radius + gap) * viewport.scale, 0, Math.PI * 2)
  }
  function disc(gap: number, color: string, opacity = 1) {
    circle(gap, opacity)
    context.fillStyle = color
    context.fill()
  }
  function ring(gap: number, width: number, opacity: number) {
    circle(gap, opacity)
    context.lineWidth = width
    context.strokeStyle = theme.emphasis
    context.stroke()
  }

  // Comes first, so that it mutes the links underneath but not the node's own ring and disc.
  disc(isSelected ? tuning.collarSelected : tuning.collar, theme.map, 0.55)
  if (isPulsing(node, now, tuning)) {
    // Fast at first, then slower: halfway through the pulse, spread is 1 - 0.5 ** 3 = 0.875, so
    // the ring has a gap of 26.75 and an opacity of 0.075.
    const spread = 1 - (1 - (now - node.bornAt!) / tuning.pulseMs) ** 3
    if (isStill) ring(9, 1.5, 0.4)
    else ring(4 + 26 * spread, 1.5, (1 - spread) * 0.6)
  }
  if (isSelected) ring(5, 1.5, 0.55)
  else if (node.id === emphasis.hoveredId) ring(2.5, 2, 1)
  disc(0, isSelected || emphasis.matchedIds?.has(node.id) ? theme.emphasis : theme.toneAt(node.weight))
  const radius = node.radius * viewport.scale
  if (radius >= SMALLEST_SHEEN_PX)
    context.drawImage(theme.lighting.sheen, x - radius, y - radius, radius * 2, radius * 2)
}

/**
 * Nodes of the first scene have a null bornAt and do not pulse. paintNode relies on this check
 * before it subtracts bornAt.
 */
export const isPulsing = ({ bornAt }: MapNode, now: number, tuning: BrainGraphTuning) =>
  bornAt !== null && now - bornAt < tuning.pulseMs

export function paintLabel(label: PlacedLabel, painting: Painting) {
  const { node, text, lines, box, isFocus, coversSpecks } = label
  const { context, theme } = painting
  if (isFocus || coversSpecks) paintLabelPlate(label, painting)

  context.globalAlpha = node.alpha
  context.fillStyle = isFocus ? theme.emphasisText : theme.label
  context.font = text.font
  context.direction = text.direction
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  // Text outline in the background colour, to separate it from links.
  context.strokeStyle = theme.map
  context.lineWidth = 4
  context.lineJoin = 'round'
  const x = (box.left + box.right) / 2
  // Centres the block of lines: in a box from 0 to 50 with three lines of 14, the middles are 11,
  // 25 and 39.
  const firstMiddle = (box.top + box.bottom - text.lineHeight * (lines.length - 1)) / 2
  for (const [index, line] of lines.entries()) {
    const y = firstMiddle + index * text.lineHeight
    // The outline goes first, as it would otherwise cover the edges of the letters.
    context.strokeText(line, x, y)
    context.fillText(line, x, y)
  }
}

function paintLabelPlate({ node, box, isFocus }: PlacedLabel, { context, theme }: Painting) {
  const { left, top, right, bottom } = box
  context.beginPath()
  context.roundRect(left, top, right - left, bottom - top, 7)
  context.globalAlpha = isFocus ? 1 : 0.82 * node.alpha
  context.fillStyle = theme.map
  context.fill()
  // The focus also gets a border, along the same path that was just filled.
  if (!isFocus) return
  context.globalAlpha = 0.5
  context.lineWidth = 1
  context.strokeStyle = theme.emphasis
  context.stroke()
}
