import { randomUUID } from 'node:crypto'
import { modelTitle } from './models'
import { COUNCIL_PRESETS } from './seeds/sampleLaboratories'
import type { Store } from './store'
import { readWorkspace } from './workspaces'

/** The user who pays, according to the workspace's settings. */
export function payerOf(store: Store, workspaceId: string, uid: string) {
  const { creditUsage, ownerId } = readWorkspace(store, workspaceId)
  return creditUsage === 'OWNER_CREDIT' ? ownerId : uid
}

/** The name under which a model, a Council preset or a research run is billed. */
export function featureTitle(modelName: string) {
  if (modelName === 'agentic-research') return 'Agentic Research'
  const preset = COUNCIL_PRESETS.find(({ key }) => modelName === `council:${key}`)
  return preset ? `Council · ${preset.name}` : modelTitle(modelName)
}

/** What a question costs here is invented: the longer, the dearer. */
export function recordUsage(
  store: Store,
  userId: string,
  modelName: string,
  length: number,
  at = new Date(),
) {
  const featureName = featureTitle(modelName)
  const usedStars = 2 + Math.ceil(length / 200)
  store.insert('usages', { id: randomUUID(), userId, featureName, usedStars, createdAt: at.toISOString() })
}
