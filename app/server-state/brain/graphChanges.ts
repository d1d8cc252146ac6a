import type { BrainGraph } from '@api/records'

export type Graph = BrainGraph
type Node = BrainGraph['nodes'][number]

export function addNode(graph: Graph, node: Node): Graph {
  return graph.nodes.some(({ id }) => id === node.id) ? graph : { ...graph, nodes: [...graph.nodes, node] }
}

export function renameNode(graph: Graph, id: string, title: string): Graph {
  return { ...graph, nodes: graph.nodes.map((node) => (node.id === id ? { ...node, title } : node)) }
}

/** Removes the node's links too, and lowers its neighbours' link counts. */
export function removeNode(graph: Graph, id: string): Graph {
  const links = graph.edges.filter(({ source, target }) => source === id || target === id)
  return {
    ...graph,
    nodes: graph.nodes.filter((node) => node.id !== id).map((node) => withoutLinks(node, links)),
    edges: graph.edges.filter((edge) => !links.includes(edge)),
  }
}

export function removeEdge(graph: Graph, id: string): Graph {
  const edge = graph.edges.find((one) => one.id === id)
  if (!edge) return graph
  return {
    ...graph,
    nodes: graph.nodes.map((node) => withoutLinks(node, [edge])),
    edges: graph.edges.filter((one) => one !== edge),
  }
}

/** A link from a node to itself counts once. */
function withoutLinks(node: Node, links: BrainGraph['edges']): Node {
  const lost = links.filter(({ source, target }) => source === node.id || target === node.id).length
  return lost ? { ...node, linkCount: Math.max(0, node.linkCount - lost) } : node
}
