/*
 * Configures force-graph's engine and reacts to its events. applyTuning sets the forces and
 * limits; driveSimulation registers the drag, tick and stop callbacks, which share the current
 * drag and a count of quiet ticks. The alpha decay depends on the number of nodes at the time of
 * the call, so applyTuning has to run again when that changes.
 */
import type ForceGraph from 'force-graph'
import {
  brainAlphaDecay,
  brainLinkDistance,
  brainLinkStrength,
  brainNodeCharge,
  collide,
  pullToOrigin,
} from './forces'
import type { MapLink, MapNode } from './scene'
import type { BrainGraphTuning } from './tuning'

export type Graph = ForceGraph<MapNode, MapLink>

interface SimulationOptions {
  /**
   * Read at each event, so a changed tuning applies without registering again.
   */
  tuning: () => BrainGraphTuning
  onTick: () => void
  onSettled: () => void
}

/** Graph units per tick below which movement is invisible. */
const RESTING_SPEED = 0.03
const RESTING_TICKS = 12

export function applyTuning(graph: Graph, tuning: BrainGraphTuning) {
  // A function, so that the custom forces see the current nodes on each tick.
  const nodes = () => graph.graphData().nodes
  graph
    .minZoom(tuning.minZoom)
    .maxZoom(tuning.maxZoom)
    .d3VelocityDecay(tuning.velocityDecay)
    .d3AlphaDecay(brainAlphaDecay(nodes().length, tuning))
    .cooldownTime(tuning.cooldownMs)
    .d3Force('collide', () => collide(nodes(), tuning))
    .d3Force('gravity', (alpha) => pullToOrigin(nodes(), tuning.gravity * alpha))
  graph.d3Force('charge')!.strength(({ radius }: MapNode) => brainNodeCharge(radius, tuning))
  graph
    .d3Force('link')!
    .distance(({ source, target }: MapLink) => brainLinkDistance(source.radius, target.radius, tuning))
    .strength(({ source, target }: MapLink) => brainLinkStrength(source.degree, target.degree, tuning))
}

/** Lets nodes be dragged and flung, and stops the simulation as soon as nothing moves. */
export function driveSimulation(graph: Graph, { tuning, onTick, onSettled }: SimulationOptions) {
  // The latest drag sample, with its velocity in graph units per 16 ms.
  let drag: { x: number; y: number; at: number; vx: number; vy: number } | null = null
  let restingTicks = 0

  graph
    .onNodeDrag(({ x, y }) => {
      const at = performance.now()
      const last = drag ?? { x, y, at }
      // Moving 10 units in 32 ms gives 5. The minimum of 8 ms keeps two events in quick succession
      // from producing a huge speed. The first sample compares with itself and gives 0.
      const perTick = 16 / Math.max(8, at - last.at)
      drag = { x, y, at, vx: (x - last.x) * perTick, vy: (y - last.y) * perTick }
      graph.d3VelocityDecay(tuning().dragVelocityDecay)
    })
    .onNodeDragEnd((node) => {
      node.vx = (drag?.vx ?? 0) * tuning().fling
      node.vy = (drag?.vy ?? 0) * tuning().fling
      drag = null
      graph.d3VelocityDecay(tuning().velocityDecay)
    })
    .onEngineTick(() => {
      const isMoving =
        drag || graph.graphData().nodes.some(({ vx, vy }) => Math.hypot(vx, vy) > RESTING_SPEED)
      // One moving node or a held drag starts the count again.
      restingTicks = isMoving ? 0 : restingTicks + 1
      // Zero ticks makes the engine stop, which leads to onEngineStop.
      if (restingTicks >= RESTING_TICKS) graph.cooldownTicks(0)
      onTick()
    })
    .onEngineStop(() => {
      restingTicks = 0
      // Lifts the limit again, or the next run would end at once.
      graph.cooldownTicks(Number.POSITIVE_INFINITY)
      onSettled()
    })
}
