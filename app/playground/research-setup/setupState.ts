/*
 * Holds the chosen models and the depth and breadth of a run, for either the sandbox list or the
 * account's live configuration. The source decides both the models and the limits. Picks are
 * stored by name and looked up in the current list, and a synchronous watcher replaces those that
 * the list lacks. Counts are clamped on writing and again on reading.
 */
import type { ResearchConfig } from '@api/records'
import { computed, type Ref, reactive, watch } from 'vue'
import { clampResearchCount, researchLimits } from '@/laboratory/research/researchSetup'
import { SANDBOX_RESEARCH_MODELS } from './sandboxModels'
import { ROLES, type SetupCount, type SetupModelEntry, type SetupRole } from './setupModels'

export type SetupSource = 'sandbox' | 'live'

interface Options {
  source: Ref<SetupSource>
  /** The account's configuration, once it has arrived. */
  config: Readonly<Ref<Partial<ResearchConfig> | undefined>>
  describeModel: (name: string) => SetupModelEntry
}

const DEFAULT_COUNTS = { depth: 2, breadth: 3 }
const MINUTES_PER_QUERY = 0.75

/** The picks and the run's shape, which all candidates share. */
export function createSetupState({ source, config, describeModel }: Options) {
  const isLive = computed(() => source.value === 'live')
  // Until the live configuration arrives, the limits are the same as for the sandbox.
  const limits = computed(() => researchLimits(isLive.value ? config.value : undefined))
  const models = computed(() => {
    if (!isLive.value) return SANDBOX_RESEARCH_MODELS
    return config.value?.availableModels?.map(({ modelName }) => describeModel(modelName)) ?? []
  })
  const stored = reactive({ research: '', synthesis: '', ...DEFAULT_COUNTS })

  const find = (name: string) => models.value.find((model) => model.name === name)

  /** Clamped on reading too: a lower limit narrows the value without rewriting it. */
  const clamped = (count: SetupCount) =>
    computed({
      get: () => clampResearchCount(stored[count], limits.value[count]),
      set(value) {
        // Clamping here forgets the excess: 4 written under a limit of 2 stays 2 after the limit
        // rises.
        stored[count] = clampResearchCount(value, limits.value[count])
      },
    })
  const depth = clamped('depth')
  const breadth = clamped('breadth')
  const queries = computed(() => depth.value * breadth.value)

  function fillMissingPicks() {
    for (const role of ROLES) {
      // Live models may carry no suits, hence the fallback to the first model. An empty list
      // offers none, so the stored names outlast loading.
      const fallback = models.value.find(({ suits }) => suits?.includes(role)) ?? models.value[0]
      if (fallback && !find(stored[role])) stored[role] = fallback.name
    }
  }
  // The immediate run makes the first picks; sync flushing lets code that switches the source read
  // valid picks on its next line.
  watch(models, fillMissingPicks, { immediate: true, flush: 'sync' })

  return {
    source,
    models,
    limits,
    depth,
    breadth,
    queries,
    minutes: computed(() => Math.round(queries.value * MINUTES_PER_QUERY)),
    research: computed(() => find(stored.research)),
    synthesis: computed(() => find(stored.synthesis)),
    select(role: SetupRole, name = '') {
      // An unknown name leaves the current pick alone.
      if (find(name)) stored[role] = name
    },
    reset() {
      Object.assign(stored, { research: '', synthesis: '' }, DEFAULT_COUNTS)
      // The watcher reacts only to a new list, so a reset has to refill the picks itself.
      fillMissingPicks()
    },
  }
}
