import type { BrainGraph } from '@api/records'
import { seededRandom } from '@/foundation/runtime/seededRandom'

const TOPICS = ['Pricing', 'Onboarding', 'Search', 'Billing', 'Mobile app', 'Support', 'Hiring', 'Security']
const ASPECTS = [
  'goals',
  'owner',
  'risks',
  'metrics',
  'roadmap',
  'research',
  'budget',
  'old plan',
  'new plan',
]
const CROSS_LINKS = 10

/** The same map every time: a hub for each topic, its notes around it, and a few links across. */
export function buildSampleGraph(): BrainGraph {
  const random = seededRandom(7)
  const pick = (titles: string[]) => titles[Math.floor(random() * titles.length)]!
  const titles: string[] = []
  const edges: BrainGraph['edges'] = []

  function link(source: string, target: string, type = 'RELATED') {
    if (source !== target) edges.push({ id: `link-${edges.length}`, source, target, type })
  }

  for (const topic of TOPICS) {
    const cluster = [topic]
    for (const aspect of ASPECTS) {
      const note = `${topic}: ${aspect}`
      if (aspect === 'new plan') link(note, `${topic}: old plan`, 'SUPERSEDES')
      else link(note, random() < 0.6 ? topic : pick(cluster))
      cluster.push(note)
    }
    titles.push(...cluster)
  }
  for (let count = 0; count < CROSS_LINKS; count++) link(pick(TOPICS), pick(titles))

  const nodes = titles.map((title) => ({
    id: title,
    title,
    linkCount: edges.filter(({ source, target }) => source === title || target === title).length,
    createdAt: '2026-07-01T09:00:00.000Z',
  }))
  return { nodes, edges }
}
