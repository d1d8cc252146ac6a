import { isClientError } from '@api/ClientError'
import { id, listOf } from '@api/checks'
import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/platform/useHaptics'
import { deviceStorage } from '@/foundation/preferences/storage'
import { useService } from '@/foundation/runtime/services'
import { persistQueries } from '@/server-state/cache/persistence'
import { usePrivateMutation } from '@/server-state/cache/usePrivateMutation'
import { type ReactiveFlag, usePrivateQuery } from '@/server-state/cache/usePrivateQuery'
import { favoriteModelsQueryKeys } from '@/server-state/models/modelQueryKeys'
import { useAuthState } from '@/session/state/useAuthState'
import { explanationOf } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { favoriteNamesFromPayload, favoritePayloadFromNames, reorderByKeys } from './favoriteOrder'

export function useFavoriteModelsQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<string[]>({ enabled }, (uid) => ({
    queryKey: favoriteModelsQueryKeys.list(uid),
    follows: [],
    staleMinutes: 5,
    store: { in: 'favoriteModels', as: listOf(id) },
    async read(api, call) {
      try {
        return favoriteNamesFromPayload((await api.getCurrentUserFavoriteModels(call)).models)
      } catch (error) {
        // Nobody has favourites before choosing the first.
        if (isClientError(error) && error.status === 404) return []
        throw error
      }
    },
  }))
}

/** Identifies the latest change, so that older responses and rollbacks are ignored. */
let latestChange: object

export function useSetFavoriteModelsMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ modelNames: string[] }, { models: { modelName: string; index: number }[] }>({
    mutationKey: favoriteModelsQueryKeys.update(),
    // Sequential, since each request replaces the whole list.
    scope: { id: 'favorite-models' },
    request: (api, { modelNames }) => api.setFavoriteModels({ models: favoritePayloadFromNames(modelNames) }),
    optimistic(uid, change) {
      latestChange = change
      const queryKey = favoriteModelsQueryKeys.list(uid)
      const previous = queryClient.getQueryData<string[]>(queryKey)
      void queryClient.cancelQueries({ queryKey, exact: true })
      queryClient.setQueryData(queryKey, change.modelNames)
      return {
        succeed() {},
        fail() {
          if (change !== latestChange || !previous) return
          queryClient.setQueryData(queryKey, previous)
          // An earlier change, on which this one was built, may have failed too.
          void queryClient.invalidateQueries({ queryKey, exact: true })
        },
      }
    },
    async succeed(uid, { models }, change) {
      if (change !== latestChange) return
      const queryKey = favoriteModelsQueryKeys.list(uid)
      await queryClient.cancelQueries({ queryKey, exact: true })
      queryClient.setQueryData(queryKey, favoriteNamesFromPayload(models))
      await persistQueries(queryClient, { queryKey, exact: true })
      // Events about changes from other devices were left out meanwhile.
      void queryClient.invalidateQueries({ queryKey, exact: true })
    },
  })
}

/** The person's favourite models, in their order, on all their devices. */
export function useFavoriteModels() {
  // Earlier versions kept them on the device.
  deviceStorage.write('ombrix:favorite-models', null)
  const { canQueryPrivateApi, uid } = useAuthState()
  const { data, refetch } = useFavoriteModelsQuery()
  const queryClient = useService('$queryClient')
  const { mutateAsync } = useSetFavoriteModelsMutation()
  const haptics = useHaptics()
  const { toast } = useHapticToast()

  async function reportFailure(change: () => Promise<unknown>) {
    try {
      await change()
    } catch (error) {
      const text = explanationOf(error) ?? translate('favorites-not-saved')
      await toast.error(text, { id: 'favorites-not-saved' })
    }
  }

  const isFavorite = (name: string) => !!name && (data.value?.includes(name) ?? false)

  return {
    canChangeFavorites: canQueryPrivateApi,
    favoriteModelNames: computed(() => data.value ?? []),
    isFavorite,
    /** Also takes a press that comes before the list has loaded. */
    async toggleFavorite(name: string) {
      if (!name || !canQueryPrivateApi.value) return
      haptics.toggle()
      const isAdded = !isFavorite(name)
      await reportFailure(async () => {
        if (!data.value) await refetch({ cancelRefetch: false, throwOnError: true })
        const names = queryClient.getQueryData<string[]>(favoriteModelsQueryKeys.list(uid.value))!
        if (names.includes(name) === isAdded) return
        const modelNames = isAdded ? [...names, name] : names.filter((other) => other !== name)
        await mutateAsync({ modelNames })
      })
    },
    /** Resolves once the service has stored or refused the order. */
    async reorderFavorites(order: readonly string[]) {
      const names = data.value
      if (!canQueryPrivateApi.value || !names) return
      const modelNames = reorderByKeys(names, order, (name) => name)
      if (modelNames.some((name, index) => name !== names[index]))
        await reportFailure(() => mutateAsync({ modelNames }))
    },
  }
}
