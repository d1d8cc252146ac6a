import { AUTO_MODELS } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { until } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'
import { useModelsQuery } from '@/server-state/models/modelQueries'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { useAuthState } from '@/session/state/useAuthState'
import { matchesModelQuery } from '../catalogue/matchesModelQuery'
import { isModelAllowed } from '../catalogue/modelRecords'
import { useFavoriteModelsQuery } from '../favorites/useFavoriteModels'
import { isLegacyStatus, parseSpecsById } from '../specs/modelSpecs'
import { judgeStoredRail, modelsOfRail, providerRails } from './selectorRails'

export type ModelGalleryState = ReturnType<typeof useModelGallery>

/** State of the model gallery, kept while the panel is closed. */
export function useModelGallery() {
  const catalogue = useModelsQuery()
  const favorites = useFavoriteModelsQuery()
  const { data: workspaces } = useWorkspaceListQuery()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { canQueryPrivateApi } = useAuthState()
  const { modelDisplayName } = useModelDisplay()

  const rail = usePreference('modelSelectorRail')
  const searchText = ref('')
  const isLegacyExpanded = ref(false)
  watch([rail, searchText], () => {
    isLegacyExpanded.value = false
  })

  const specsById = computed(() => parseSpecsById(catalogue.data.value ?? []))
  const allowedModels = computed(() => {
    const allowList = workspaces.value?.find(({ id }) => id === currentWorkspaceId.value)?.whiteList
    return (catalogue.data.value ?? []).filter((model) => isModelAllowed(model, allowList))
  })
  const searched = computed(() =>
    allowedModels.value.filter((model) => matchesModelQuery(model, searchText.value)),
  )
  const modelsOf = (id: string) => modelsOfRail(id, searched.value, favorites.data.value ?? [])
  const railModels = computed(() => modelsOf(rail.value))
  const isLegacy = ({ id }: ModelEntry) => isLegacyStatus(specsById.value.get(id)?.lifecycle)

  // Automatic models are found by their translated names too.
  const autoModels = computed(() =>
    (rail.value === 'all' ? AUTO_MODELS : []).filter((model) =>
      matchesModelQuery({ displayName: `${model.displayName} ${modelDisplayName(model)}` }, searchText.value),
    ),
  )

  /** The query whose data the rail is still without. */
  const missingQuery = computed(() => {
    const needed = rail.value === 'favorites' ? [catalogue, favorites] : [catalogue]
    return canQueryPrivateApi.value ? needed.find(({ data }) => !data.value) : undefined
  })

  // None of this workspace's models may be on the rail that was stored, or chosen in another.
  watch(
    currentWorkspaceId,
    async () => {
      searchText.value = ''
      const stored = rail.value
      const verdict = await until(() =>
        judgeStoredRail(stored, catalogue.data.value && allowedModels.value, favorites.data.value),
      ).not.toBe('undecided')
      if (verdict === 'fall-back' && rail.value === stored) rail.value = 'all'
    },
    { immediate: true },
  )

  return {
    rail,
    searchText,
    isSearching: computed(() => searchText.value.trim() !== ''),
    isLegacyExpanded,
    specsById,
    allowedModels,
    autoModels,
    mainModels: computed(() => railModels.value.filter((model) => !isLegacy(model))),
    legacyModels: computed(() => railModels.value.filter(isLegacy)),
    providers: computed(() => providerRails(searched.value)),
    favoriteCount: computed(() => modelsOf('favorites').length),
    missingQuery,
  }
}
