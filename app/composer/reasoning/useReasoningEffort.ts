import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'
import {
  clampReasoningEffort,
  parseReasoningConfig,
  type ReasoningEffort,
  type ReasoningModel,
} from '@/models/selection/reasoningConfig'
import { useSelectedModel } from '@/models/selection/useSelectedModel'

/** The preferred reasoning effort, clamped to what the model supports. */
export function useReasoningEffort(model?: MaybeRefOrGetter<ReasoningModel | null | undefined>) {
  const { currentModel } = useSelectedModel()
  const stored = usePreference('composerReasoningEffort')
  const config = computed(() => parseReasoningConfig(toValue(model) ?? currentModel.value))
  const efforts = computed(() => config.value.efforts)

  return {
    config,
    efforts,
    /** The model has more than one effort. */
    hasControl: computed(() => config.value.enabled && efforts.value.length > 1),
    value: computed({
      get: () => clampReasoningEffort(stored.value as ReasoningEffort, config.value),
      set(effort) {
        if (efforts.value.includes(effort)) stored.value = effort
      },
    }),
    effortFor(other: ReasoningModel): ReasoningEffort | null {
      const its = parseReasoningConfig(other)
      return its.enabled ? clampReasoningEffort(stored.value as ReasoningEffort, its) : null
    },
  }
}
