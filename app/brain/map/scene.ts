import { brainNamedCount } from './forces'
import type { BrainGraphView, BrainViewNode } from './graphView'
import type { BrainGraphTuning } from './tuning'

/** The simulation writes position and velocity; both are NaN until it has placed the node. */
export interface MapNode extends BrainViewNode {
  x: number
  y: number
  vx: number
  vy: number
  /** The simulation leaves a node with these where it is. */
  fx?: number
  fy?: number
  named: boolean
  alpha: number
  /** When it appeared on a map that was already open. */
  bornAt: number | null
}

export interface MapLink {
  id: string
  type: string
  source: MapNode
  target: MapNode
}

export interface Scene {
  /** In the order of the view, which determines the initial layout. */
  nodes: MapNode[]
  /** The best linked first. */
  byPriority: MapNode[]
  links: MapLink[]
}

export interface Emphasis {
  /** Null while nothing is searched. */
  matchedIds: ReadonlySet<string> | null
  selectedId: string | null
  hoveredId: string | null
  hoveredNeighbourhood: ReadonlySet<string> | null
}

const LONGEST_FADE_STEP_MS = 48
const BIRTH_SPREAD = 12
const LOOSE = { fx: undefined, fy: undefined }

export const isPlaced = (node: MapNode) => Number.isFinite(node.x) && Number.isFinite(node.y)

/** Reuses the objects of known nodes, which hold their positions. */
export function buildScene(
  view: BrainGraphView,
  previous: Scene | null,
  emphasis: Emphasis,
  tuning: BrainGraphTuning,
): Scene {
  const known = new Map(previous?.nodes.map((node) => [node.id, node]))
  const bornAt = previous ? performance.now() : null
  const nodes = view.nodes.map((node): MapNode => {
    const existing = known.get(node.id)
    if (existing) return Object.assign(existing, node)
    const alpha = targetOpacity(node.id, emphasis, tuning)
    return { ...node, x: NaN, y: NaN, vx: NaN, vy: NaN, named: false, alpha, bornAt }
  })

  const byId = new Map(nodes.map((node) => [node.id, node]))
  const links = view.links.map(({ id, type, source, target }) => ({
    id,
    type,
    source: byId.get(source)!,
    target: byId.get(target)!,
  }))
  for (const { source, target } of links) {
    placeBeside(source, target)
    placeBeside(target, source)
  }

  const byPriority = nodes.toSorted(
    (one, other) => other.degree - one.degree || one.title.localeCompare(other.title),
  )
  const namedCount = brainNamedCount(nodes.length, tuning)
  for (const [rank, node] of byPriority.entries()) node.named = rank < namedCount
  return { nodes, byPriority, links }
}

function placeBeside(node: MapNode, neighbour: MapNode) {
  if (isPlaced(node) || !isPlaced(neighbour)) return
  node.x = neighbour.x + (Math.random() * 2 - 1) * BIRTH_SPREAD
  node.y = neighbour.y + (Math.random() * 2 - 1) * BIRTH_SPREAD
}

/** Lets only those nodes move that are new or linked differently. */
export function holdUntouched(nodes: MapNode[], degreesBefore: ReadonlyMap<string, number>) {
  for (const node of nodes) {
    const isUntouched = degreesBefore.get(node.id) === node.degree
    Object.assign(node, isUntouched ? { fx: node.x, fy: node.y } : LOOSE)
  }
}

export function letGo(nodes: MapNode[]) {
  for (const node of nodes) Object.assign(node, LOOSE)
}

/** Equal for scenes with the same layout. */
export const shapeOf = ({ nodes, links }: Scene) =>
  [...nodes.map(({ id, radius }) => `${id}:${radius}`), ...links.map(({ id }) => id)].join()

export function targetOpacity(id: string, emphasis: Emphasis, tuning: BrainGraphTuning) {
  const { matchedIds, selectedId, hoveredId, hoveredNeighbourhood } = emphasis
  const isUnmatched = matchedIds?.has(id) === false && id !== selectedId && id !== hoveredId
  const opacity = isUnmatched ? tuning.dimOpacity : 1
  return hoveredNeighbourhood?.has(id) === false ? Math.min(opacity, tuning.hoverDimOpacity) : opacity
}

/** Animates the nodes' opacity. Returns true while any is changing. */
export function fade(
  nodes: MapNode[],
  emphasis: Emphasis,
  elapsedMs: number | 'at-once',
  tuning: BrainGraphTuning,
) {
  const share =
    elapsedMs === 'at-once' ? 1 : Math.min(1, Math.min(elapsedMs, LONGEST_FADE_STEP_MS) / tuning.fadeMs)
  let isFading = false
  for (const node of nodes) {
    const target = targetOpacity(node.id, emphasis, tuning)
    node.alpha += (target - node.alpha) * share
    if (Math.abs(target - node.alpha) < 0.004) node.alpha = target
    else isFading = true
  }
  return isFading
}
