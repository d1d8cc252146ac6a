import type { BrainGraph } from '@api/records'
import { BRAIN_GRAPH_TUNING } from './tuning'

export interface BrainViewNode {
  id: string
  title: string
  degree: number
  radius: number
  /** How much of a hub it is, from 0 to 1. */
  weight: number
}

export interface BrainGraphView {
  nodes: BrainViewNode[]
  links: BrainGraph['edges']
}

/** Each new object triggers one camera animation, also for the same entry. */
export interface BrainFocusRequest {
  id: string
}

export function buildBrainGraphView(
  { nodes, edges }: BrainGraph,
  tuning = BRAIN_GRAPH_TUNING,
): BrainGraphView {
  const degrees = new Map(nodes.map(({ id }) => [id, 0]))
  const links = edges.filter(({ source, target }) => degrees.has(source) && degrees.has(target))
  for (const { source, target } of links) {
    for (const end of new Set([source, target])) degrees.set(end, degrees.get(end)! + 1)
  }
  return {
    links,
    nodes: nodes.map(({ id, title }) => {
      const degree = degrees.get(id)!
      const radius = Math.min(tuning.radiusMax, tuning.radiusMin * Math.sqrt(1 + degree))
      return { id, title, degree, radius, weight: Math.min(1, degree / tuning.hubDegree) }
    }),
  }
}

/** The node itself and all that are linked to it. */
export function brainNeighbourhood(links: BrainGraphView['links'], id: string): Set<string> {
  const touching = links.filter(({ source, target }) => source === id || target === id)
  return new Set([id, ...touching.flatMap(({ source, target }) => [source, target])])
}
