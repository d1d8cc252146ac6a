/*
 * Mounts a force-graph canvas in an element and does the painting, label placement and hit testing
 * around it. The view is turned into a scene whose node objects are shared with the simulation,
 * which writes positions into them; every frame then fades, places labels and paints from that
 * scene. Pointer lookups use the labels of the last painted frame, so what can be hit matches what
 * is shown. The getters are read afresh when needed, while scene, theme and typesetter are kept
 * until syncView or readTheme replaces them. The frame loop may be paused, so visible changes have
 * to wake it.
 */
import ForceGraph from 'force-graph'
import { createCamera } from './camera'
import { brainAlphaDecay, brainWarmupTicks } from './forces'
import { createFrameLoop } from './frameLoop'
import { type BrainGraphView, brainNeighbourhood } from './graphView'
import { createGroundPainter } from './ground/groundPainter'
import type { BrainMapBackground } from './ground/tiles'
import { brainHitRadius } from './labels/labelSizes'
import { type PlacedLabel, placeLabels } from './labels/placeLabels'
import { createTypesetter } from './labels/typesetter'
import { isPulsing, paintGlow, paintLabel, paintLink, paintNode } from './painters'
import { findNodeAt, listenToPointer } from './pointer'
import {
  buildScene,
  type Emphasis,
  fade,
  holdUntouched,
  isPlaced,
  letGo,
  type MapNode,
  shapeOf,
} from './scene'
import { applyTuning, driveSimulation, type Graph } from './simulation'
import { readBrainGraphTheme } from './theme'
import type { BrainGraphTuning } from './tuning'
import { isNearView, type Viewport } from './viewport'

/** Getters. Call the map's methods when a value has changed. */
export interface BrainMapOptions {
  view: () => BrainGraphView
  tuning: () => BrainGraphTuning
  /**
   * Null means that nothing is filtered. An empty set matches no node, which leaves only the label
   * of the hovered or selected one.
   */
  matchedIds: () => ReadonlySet<string> | null
  selectedId: () => string | null
  ground: () => BrainMapBackground
  isStill: () => boolean
  onClick: (entryId: string | null) => void
}

export type BrainMap = ReturnType<typeof createBrainMap>

/** force-graph handles simulation, zoom, drag and frames. The painting is done here. */
export function createBrainMap(element: HTMLElement, options: BrainMapOptions) {
  const { view, tuning, isStill } = options
  const graph = mountGraph(element)
  const listeners = new AbortController()
  const paintGround = createGroundPainter()
  let hover: Pick<Emphasis, 'hoveredId' | 'hoveredNeighbourhood'> = {
    hoveredId: null,
    hoveredNeighbourhood: null,
  }
  const emphasis = (): Emphasis => ({
    ...hover,
    matchedIds: options.matchedIds(),
    selectedId: options.selectedId(),
  })

  let theme = readBrainGraphTheme(element)
  let typeset = createTypesetter(theme.font, tuning())
  let scene = buildScene(view(), null, emphasis(), tuning())
  let labels: PlacedLabel[] = []
  // Never goes back to false, so the end of the warm-up is handled once.
  let isWarm = false
  // True from the moment the simulation settles until its next tick. The frame loop pauses only
  // while it is true.
  let isResting = false
  let paintedAt = 0

  const { wake, drawNow, pauseWhenIdle } = createFrameLoop(graph, () => isResting)
  const viewport = (): Viewport => ({
    width: graph.width(),
    height: graph.height(),
    origin: graph.graph2ScreenCoords(0, 0),
    scale: graph.zoom(),
  })
  const camera = createCamera({
    nodes: () => scene.nodes,
    viewport,
    tuning,
    // The loop is woken first because a paused one would not play the transition. Either part may
    // be missing, and a still map jumps with a duration of 0.
    move({ center, scale }, durationMs) {
      const duration = isStill() ? 0 : durationMs
      wake()
      if (center) graph.centerAt(center.x, center.y, duration)
      if (scale) graph.zoom(scale, duration)
    },
  })

  /** Setting the painter makes an idle graph draw a frame. */
  const requestFrame = () => void graph.nodeCanvasObject(() => {})

  // Both calls are needed: a paused loop draws nothing, and a running one skips frames in which
  // nothing has changed.
  function repaint() {
    requestFrame()
    wake()
  }

  function finishWarmUp() {
    // Runs before each frame and waits until all nodes have a position. The length is checked
    // because `every` is true for an empty list.
    if (isWarm || !scene.nodes.length || !scene.nodes.every(isPlaced)) return
    isWarm = true
    // Later data must not block the main thread with warm-up ticks again, and the cooling changes
    // from the warm-up rate to the normal one.
    graph.warmupTicks(0).d3AlphaDecay(brainAlphaDecay(scene.nodes.length, tuning()))
    camera.onWarmedUp()
  }

  function paintFrame(context: CanvasRenderingContext2D) {
    const now = performance.now()
    // The getters are read once here, so that fading, labels and painters agree within a frame.
    const frame = { viewport: viewport(), tuning: tuning(), emphasis: emphasis() }
    const painting = { ...frame, context, theme, now, isStill: isStill() }
    const isFading = fade(scene.nodes, frame.emphasis, isStill() ? 'at-once' : now - paintedAt, frame.tuning)
    paintedAt = now
    // Kept outside the function because the pointer lookup reads it between frames. The priority
    // order matters, as earlier nodes take the free room and the label budget first.
    labels = placeLabels({ ...frame, nodes: scene.byPriority, typeset })

    context.save()
    // Has to come before `setTransform`: the ground reads pan and zoom from the transform that
    // force-graph left on the context.
    paintGround(context, options.ground(), theme.ground)
    context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0)
    const visible = scene.nodes.filter((node) => isNearView(node, frame.viewport))
    // Later layers cover earlier ones. Links aren't filtered by the view here, since one can cross
    // it with both ends outside.
    for (const node of visible) paintGlow(node, painting)
    for (const link of scene.links) paintLink(link, painting)
    for (const node of visible) paintNode(node, painting)
    for (const label of labels) paintLabel(label, painting)
    context.restore()
    if (isFading || scene.nodes.some((node) => isPulsing(node, now, frame.tuning))) requestFrame()
    pauseWhenIdle()
  }

  // The context is in graph units, so the radius in screen pixels is divided by the scale. If
  // hitMinPx were 12, a node of radius 4 with a collar of 2 at scale 0.5 would give max(3, 12) /
  // 0.5 = 24 units, which is 12 pixels on screen.
  function paintDragArea(node: MapNode, color: string, context: CanvasRenderingContext2D, scale: number) {
    context.fillStyle = color
    context.beginPath()
    context.arc(
      node.x,
      node.y,
      brainHitRadius(node.radius, tuning().collar, scale, tuning()) / scale,
      0,
      Math.PI * 2,
    )
    context.fill()
  }

  /** force-graph looks up the dragged node in a hidden canvas, which is too slow to update while panning. */
  function prepareDrag(node: MapNode | undefined) {
    graph.enableNodeDrag(!!node)
    if (!node) return
    letGo(scene.nodes)
    graph.enablePointerInteraction(true)
    repaint()
    // Pointer interaction is on only for this forced draw and the change of painter below.
    drawNow()
    // Setting the painter redraws that canvas at once.
    graph.nodePointerAreaPaint(paintDragArea).enablePointerInteraction(false)
  }

  function setHovered(id: string | null) {
    // The neighbourhood is worked out here once for each change, as it scans all links and is
    // needed in every frame.
    hover = { hoveredId: id, hoveredNeighbourhood: id ? brainNeighbourhood(view().links, id) : null }
    element.style.cursor = id ? 'pointer' : ''
    repaint()
  }

  function syncView() {
    // Shape and degrees must be taken before the scene is replaced, as they are compared with the
    // new one.
    const shape = shapeOf(scene)
    const degrees = new Map(scene.nodes.map(({ id, degree }) => [id, degree]))
    scene = buildScene(view(), scene, emphasis(), tuning())
    // Setting new data restarts the simulation, which isn't needed for a renamed entry.
    if (shapeOf(scene) !== shape) {
      if (camera.isSettled() && scene.nodes.length > tuning().collideMaxNodes) {
        holdUntouched(scene.nodes, degrees)
        // It would move the others against those that are held.
        graph.d3Force('center', null)
      }
      graph.graphData({ nodes: scene.nodes, links: scene.links })
    }
    // Drops the hover if its node is gone, and otherwise renews the neighbourhood, as links may
    // have changed. It also repaints, which shows a new title even when the simulation was left
    // alone.
    setHovered(scene.nodes.find(({ id }) => id === hover.hoveredId)?.id ?? null)
  }

  // The typesetter caches measured widths, so it is replaced along with the font. This also runs
  // when web fonts finish loading, because widths measured with a fallback font no longer fit.
  function readTheme() {
    theme = readBrainGraphTheme(element)
    typeset = createTypesetter(theme.font, tuning())
    repaint()
  }

  function resize() {
    const { clientWidth: width, clientHeight: height } = element
    if (!width || !height || (width === graph.width() && height === graph.height())) return
    // Taken before the new size is set. From 800 × 600 to 1000 × 500 it is max(200, -100) = 200;
    // it is negative only if both sides shrink.
    const growth = Math.max(width - graph.width(), height - graph.height())
    graph.width(width).height(height)
    camera.onResize(growth)
    // Resizing clears the canvas, which would flash for a frame.
    drawNow()
  }

  graph
    .nodeLabel(() => '')
    .linkVisibility(false)
    .enablePointerInteraction(false)
    .nodePointerAreaPaint(paintDragArea)
    .onRenderFramePre(finishWarmUp)
    .onRenderFramePost(paintFrame)
  // Also installs the empty node painter, which keeps force-graph from drawing its own discs.
  repaint()
  applyTuning(graph, tuning())
  driveSimulation(graph, {
    tuning,
    onTick() {
      isResting = false
      camera.onTick()
    },
    onSettled() {
      isResting = true
      letGo(scene.nodes)
      camera.onSettled()
    },
  })
  // The data comes last, so that forces, decay and tick count are in place when the simulation
  // starts.
  graph
    .d3AlphaDecay(tuning().warmupAlphaDecay)
    .warmupTicks(brainWarmupTicks(scene.nodes.length, tuning()))
    .graphData({ nodes: scene.nodes, links: scene.links })

  listenToPointer(
    element,
    {
      nodeAt: (point) =>
        findNodeAt(point, { nodes: scene.nodes, labels, viewport: viewport(), tuning: tuning() }),
      onPress: prepareDrag,
      onClick: (node) => options.onClick(node?.id ?? null),
      onHover(node) {
        // Moving within the same node must not trigger a repaint.
        if ((node?.id ?? null) !== hover.hoveredId) setHovered(node?.id ?? null)
      },
      onCameraMove: camera.onUserMove,
    },
    listeners.signal,
  )
  // Listening in the capture phase wakes the loop before handlers on the canvas inside react, even
  // if they stop the event.
  for (const name of ['pointerdown', 'pointermove', 'touchmove', 'wheel'])
    element.addEventListener(name, wake, { passive: true, capture: true, signal: listeners.signal })
  document.fonts.addEventListener('loadingdone', readTheme, { signal: listeners.signal })

  return {
    camera,
    repaint,
    resize,
    syncView,
    readTheme,
    // The scene comes first because it is built from the tuning. Reheating comes last, since a
    // settled simulation would not move to the new forces.
    retune() {
      syncView()
      readTheme()
      applyTuning(graph, tuning())
      camera.onRetuned()
      graph.d3ReheatSimulation()
    },
    // A plain copy with ids in place of node objects. Nodes without a position yet are reported at
    // 0.
    snapshot: () => ({
      nodes: scene.nodes.map(({ id, x, y, radius, degree }) => ({
        id,
        x: x || 0,
        y: y || 0,
        radius,
        degree,
      })),
      links: scene.links.map(({ source, target }) => ({ source: source.id, target: target.id })),
      zoom: graph.zoom(),
      settled: camera.isSettled(),
    }),
    destroy() {
      listeners.abort()
      graph._destructor()
    },
  }
}

/** The constructor would allocate two canvases of the window's size first; the factory form takes a size before. */
function mountGraph(element: HTMLElement): Graph {
  const mount = (ForceGraph as unknown as () => Graph & ((element: HTMLElement) => Graph))()
  mount.width(element.clientWidth).height(element.clientHeight)
  return mount(element)
}
