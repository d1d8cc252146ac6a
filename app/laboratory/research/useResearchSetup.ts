import { computed, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { type ResearchSetup, usePreference } from '@/foundation/preferences/preferences'
import { research } from '@/server-state/laboratory/research'
import { useLabModels } from '../page/useLabModels'
import { type ResearchCount, type ResearchRole, researchLimits, resolveResearchSetup } from './researchSetup'

const COUNT_TEXTS = { depth: 'research-rounds-count', breadth: 'research-queries-count' }

/** The models and counts of the next run, as this device remembers them. */
export function useResearchSetup() {
  const configQuery = research.useSettingsQuery()
  const { data: config } = configQuery
  const { describeModel } = useLabModels()
  const stored = usePreference('researchSetup')
  const setup = computed(() => resolveResearchSetup(stored.value, config.value))

  function change(fields: Partial<ResearchSetup>) {
    stored.value = { ...stored.value, ...fields }
  }

  // Saves a replacement for unavailable models. Counts are only limited when read.
  watch(
    config,
    () => {
      const { researchModel, synthesisModel } = setup.value
      if (researchModel) change({ researchModel, synthesisModel })
    },
    { immediate: true },
  )

  const withCount = (key: string, count: number) => translate(key, count)

  return {
    configQuery,
    setup,
    change,
    limits: computed(() => researchLimits(config.value)),
    models: computed(
      () => config.value?.availableModels.map(({ modelName }) => describeModel(modelName)) ?? [],
    ),
    /** Empty when no model is available. */
    modelLabel: (role: ResearchRole) =>
      configQuery.isLoading.value ? '…' : describeModel(setup.value[role]).label,
    countLabel: (count: ResearchCount, value = setup.value[count]) => withCount(COUNT_TEXTS[count], value),
    searchesLabel: computed(() =>
      withCount('research-searches-count', setup.value.depth * setup.value.breadth),
    ),
  }
}
