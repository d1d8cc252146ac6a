import { isPlaced, type MapNode } from './scene'
import type { BrainGraphTuning } from './tuning'
import { type Point, toScreen, type Viewport } from './viewport'

interface CameraOptions {
  nodes: () => MapNode[]
  viewport: () => Viewport
  tuning: () => BrainGraphTuning
  move: (to: { center?: Point; scale?: number }, durationMs: number) => void
}

const ZOOM_STEP = 1.5
const FOCUS_ZOOM = 1.6
/** The node is still moving before that. */
const TICKS_BEFORE_FOCUS = 60
const REFIT_GROWTH_PX = 8

/** Moves the view automatically until the user moves it, and again after a reset. */
export function createCamera({ nodes, viewport, tuning, move }: CameraOptions) {
  let isFramed = false
  let isUserMoved = false
  let isSettled = false
  let ticks = 0
  let pendingFocus: string | null = null

  const placedNode = (id: string | null) => nodes().find((node) => node.id === id && isPlaced(node))

  function frameAll(durationMs: number) {
    if (!nodes().every(isPlaced)) return
    move(frameOf(nodes(), viewport(), tuning()), durationMs)
    isFramed = true
  }

  function tryFocus() {
    const node = pendingFocus && (isSettled || ticks >= TICKS_BEFORE_FOCUS) && placedNode(pendingFocus)
    if (!node) return
    pendingFocus = null
    isFramed = true
    isUserMoved = true
    move({ center: node, scale: Math.max(viewport().scale, FOCUS_ZOOM) }, 600)
  }

  function zoomBy(factor: number) {
    const { minZoom, maxZoom } = tuning()
    isUserMoved = true
    move({ scale: Math.min(maxZoom, Math.max(minZoom, viewport().scale * factor)) }, 220)
  }

  return {
    isSettled: () => isSettled,
    zoomIn: () => zoomBy(ZOOM_STEP),
    zoomOut: () => zoomBy(1 / ZOOM_STEP),
    fit() {
      isUserMoved = false
      frameAll(420)
    },
    focus(id: string) {
      pendingFocus = id
      tryFocus()
    },
    /** Centres a node only when it lies near the edge. */
    reveal(id: string) {
      const node = placedNode(id)
      if (node && isNearEdge(node, viewport())) move({ center: node }, 420)
    },
    onUserMove() {
      isUserMoved = true
    },
    onWarmedUp() {
      if (isFramed) return
      // The animation waits for the layout, but the node must be in view from the first frame.
      const wanted = placedNode(pendingFocus)
      if (wanted) move({ center: wanted, scale: 1 }, 0)
      else frameAll(0)
    },
    onTick() {
      ticks++
      tryFocus()
    },
    onSettled() {
      isSettled = true
      tryFocus()
      pendingFocus = null
      if (!isFramed) frameAll(500)
    },
    onRetuned() {
      isSettled = false
    },
    onResize(growthPx: number) {
      if (isFramed && !isUserMoved && growthPx > REFIT_GROWTH_PX) frameAll(320)
    },
  }
}

/** How far a label reaches beyond its node on each side. */
const LABEL_REACH_PX = 70

function frameOf(nodes: MapNode[], { width, height }: Viewport, tuning: BrainGraphTuning) {
  if (nodes.length <= 2) return { center: { x: 0, y: 0 }, scale: tuning.singleNodeZoom }
  const across = extentOf(nodes, 'x')
  const down = extentOf(nodes, 'y')
  // Less padding on small maps, but enough for the labels.
  const room = (side: number) => side - 2 * Math.min(tuning.fitPadding, Math.max(LABEL_REACH_PX, side / 8))
  const scale = Math.min(room(width) / across.length, room(height) / down.length, tuning.fitMaxZoom)
  return { center: { x: across.middle, y: down.middle }, scale }
}

function extentOf(nodes: MapNode[], axis: 'x' | 'y') {
  const start = Math.min(...nodes.map((node) => node[axis] - node.radius))
  const end = Math.max(...nodes.map((node) => node[axis] + node.radius))
  return { middle: (start + end) / 2, length: end - start }
}

function isNearEdge(node: MapNode, viewport: Viewport) {
  const { x, y } = toScreen(node, viewport)
  const { width, height } = viewport
  return (
    Math.min(x, width - x) < Math.min(140, width * 0.28) ||
    Math.min(y, height - y) < Math.min(90, height * 0.28)
  )
}
