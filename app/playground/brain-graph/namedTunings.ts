import { BRAIN_GRAPH_TUNING, type BrainGraphTuning } from '@/brain/map/tuning'

export interface BrainGraphNamedTuning {
  id: string
  label: string
  note: string
  tuning: BrainGraphTuning
}

/** Layouts to compare with the shipped one. */
export const BRAIN_GRAPH_TUNINGS: BrainGraphNamedTuning[] = [
  {
    id: 'shipped',
    label: 'Shipped',
    note: 'Related memories sit together. 24% of a memory’s nearest neighbours are its own links.',
    tuning: BRAIN_GRAPH_TUNING,
  },
  {
    id: 'names-first',
    label: 'Names first',
    note: 'Every memory reserves a name strip. Most names readable, but adjacency stops meaning relatedness (12%).',
    tuning: {
      ...BRAIN_GRAPH_TUNING,
      charge: -95,
      linkRest: 96,
      linkStrength: 1,
      reserveNamesForEveryone: true,
    },
  },
  {
    id: 'tight-clusters',
    label: 'Tight clusters',
    note: 'Harder repulsion pulls clusters apart from each other. 29%, at the cost of a few names.',
    tuning: { ...BRAIN_GRAPH_TUNING, charge: -260 },
  },
  {
    id: 'constellation',
    label: 'Constellation',
    note: 'Small discs, long links and a quiet web: the common look of a force-directed graph.',
    tuning: {
      ...BRAIN_GRAPH_TUNING,
      charge: -140,
      linkRest: 70,
      linkStrength: 1,
      radiusMin: 5,
      radiusMax: 16,
      linkRestOpacity: 0.28,
      reserveNamesForEveryone: true,
    },
  },
  {
    id: 'flat',
    label: 'No collision',
    note: 'The collider off and one flat spring tension — what the map looked like before any of this.',
    tuning: {
      ...BRAIN_GRAPH_TUNING,
      charge: -95,
      linkRest: 78,
      linkStrength: 0.28,
      linkDegreeNormalised: false,
      collideStrength: 0,
      gravity: 0,
      reserveNamesForEveryone: true,
      linkRestOpacity: 0.75,
    },
  },
]
