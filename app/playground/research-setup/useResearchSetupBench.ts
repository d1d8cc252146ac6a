/*
 * Builds one setup state for the playground page and shares it with the components below by
 * injection. It feeds the state with the settings query and with live models weighted by their
 * specs. The page has to provide the bench before a candidate asks for it.
 */
import '@/laboratory/catalogue/accents.css'
import { createInjectionState } from '@vueuse/core'
import { computed, reactive, ref } from 'vue'
import { useLabModels } from '@/laboratory/page/useLabModels'
import { useFindModelByName } from '@/models/catalogue/useFindModelByName'
import { parseModelSpecs } from '@/models/specs/modelSpecs'
import { research } from '@/server-state/laboratory/research'
import { createSetupState, type SetupSource } from './setupState'

const [provideResearchSetupBench, injectBench] = createInjectionState(() => {
  const source = ref<SetupSource>('sandbox')
  const isLive = computed(() => source.value === 'live')
  // The pending and error flags are combined with isLive below, so the sandbox shows neither.
  const { data: config, isPending, isError } = research.useSettingsQuery(isLive)
  const { describeModel } = useLabModels()
  const { findModelByName } = useFindModelByName()

  /** A live model weighs as much as its intelligence index. */
  function weightOf(name: string) {
    const model = findModelByName(name)
    const { metrics } = parseModelSpecs(model && 'options' in model ? model : null)
    // A model without the index weighs 0 and ranks as the lightest.
    return metrics.find(({ key }) => key === 'intelligence-index')?.value ?? 0
  }

  // Unwraps the refs, so candidates read and assign bench.depth directly; destructuring the bench
  // would copy plain values that no longer update.
  return reactive({
    ...createSetupState({
      source,
      config,
      describeModel: (name) => ({ ...describeModel(name), weight: weightOf(name) }),
    }),
    isPending: computed(() => isLive.value && isPending.value),
    hasFailed: computed(() => isLive.value && isError.value),
  })
})

export { provideResearchSetupBench }

export function useResearchSetupBench() {
  const bench = injectBench()
  if (!bench) throw new Error('Research setup candidates must be rendered inside the playground page.')
  return bench
}
