/*
 * Keeps the chosen model as JSON in a persisted preference and resolves it against the automatic
 * models and the catalogue. The match is by name, so fresh catalogue data replaces the stored copy
 * as soon as it arrives.
 */
import { computed } from 'vue'
import { AUTO_MODELS, type AutoModel } from '../../api/automaticModels'
import type { ModelEntry } from '../../api/records'
import { useModelsQuery } from '../server-state/modelQueries'
import { createPersistedSelection } from '../shell/foundation/persistedSelection'

type SelectableModel = ModelEntry | AutoModel

const usePreference = createPersistedSelection({ name: 'model' })

/** The model that the next message goes to when it mentions none. */
export function useSelectedModel() {
  const { selectedId: preference, setSelectedId: setPreference } = usePreference()
  const { data: catalogue } = useModelsQuery()
  const preferred = computed(() => readPreference(preference.value))
  const catalogModels = computed(() => catalogue.value ?? [])
  const allModels = computed<SelectableModel[]>(() => [...AUTO_MODELS, ...catalogModels.value])
  // Once the catalogue has loaded, a name it does not contain gives the first automatic model. The
  // stored preference is left alone, so the choice returns if the model does.
  const currentModel = computed<SelectableModel>(() => {
    const known = allModels.value.find(({ name }) => name === preferred.value?.name)
    // Until the catalogue is there, the model as it was when it was chosen.
    return known ?? (catalogue.value ? undefined : preferred.value?.snapshot) ?? AUTO_MODELS[0]
  })

  function storeModel(model: SelectableModel | null | undefined) {
    if (model) setPreference(JSON.stringify(model))
  }

  return {
    preferredModelName: computed(() => preferred.value?.name ?? null),
    currentModel,
    catalogModels,
    allModels,
    storeModel,
    // An id that matches no model changes nothing; null clears the preference.
    setSelectedModelId: (id: string | null) =>
      id ? storeModel(allModels.value.find((model) => model.id === id)) : setPreference(null),
  }
}

/** Older versions stored the bare name. */
function readPreference(text: string | null): { name: string; snapshot?: SelectableModel } | null {
  if (!text) return null
  try {
    // Valid JSON without a text name, such as a bare number, counts as no preference.
    const snapshot = JSON.parse(text)
    return typeof snapshot?.name === 'string' ? { name: snapshot.name, snapshot } : null
  } catch {
    return { name: text }
  }
}
