import type { ResearchConfig } from '@api/records'
import type { ResearchSetup } from '@/foundation/preferences/preferences'

export type ResearchRole = 'researchModel' | 'synthesisModel'
export type ResearchCount = 'depth' | 'breadth'

export const RESEARCH_ROLES = {
  researchModel: {
    label: 'research-model',
    icon: 'icon-[solar--magnifier-zoom-in-linear]',
    accent: 'lab-sky',
  },
  synthesisModel: { label: 'synthesis-model', icon: 'icon-[solar--pen-linear]', accent: 'lab-violet' },
}

/** Stored values may be anything. */
export function clampResearchCount(value: unknown, limit: number): number {
  if (typeof value !== 'number' || !Number.isFinite(value) || value < 1) return 1
  return Math.min(Math.round(value), limit)
}

export const researchLimits = (
  config: Partial<ResearchConfig> | undefined,
): Record<ResearchCount, number> => ({
  depth: Math.max(config?.maxDepth ?? 4, 1),
  breadth: Math.max(config?.maxBreadth ?? 5, 1),
})

/** Limits the stored setup to what the configuration allows. Model names are empty if none is available. */
export function resolveResearchSetup(
  stored: ResearchSetup,
  config: Partial<ResearchConfig> | undefined,
): ResearchSetup {
  const names = config?.availableModels?.map(({ modelName }) => modelName) ?? []
  const resolveModel = (name: string) => (names.includes(name) ? name : (names[0] ?? ''))
  const limits = researchLimits(config)
  return {
    researchModel: resolveModel(stored.researchModel),
    synthesisModel: resolveModel(stored.synthesisModel),
    depth: clampResearchCount(stored.depth || config?.defaultDepth || 2, limits.depth),
    breadth: clampResearchCount(stored.breadth || config?.defaultBreadth || 3, limits.breadth),
  }
}
