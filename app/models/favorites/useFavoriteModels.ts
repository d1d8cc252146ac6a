import { isClientError } from '@api/ClientError'
import { id, listOf } from '@api/checks'
import type { CallOptions, OmbrixClient } from '@api/client'
import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { deviceStorage } from '@/foundation/preferences/storage'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useService } from '@/foundation/runtime/services'
import { optimisticChange } from '@/server-state/cache/optimisticChange'
import { persistQueries } from '@/server-state/cache/persistence'
import { usePrivateMutation } from '@/server-state/cache/usePrivateMutation'
import { type ReactiveFlag, usePrivateQuery } from '@/server-state/cache/usePrivateQuery'
import { favoriteModelsQueryKeys } from '@/server-state/query-keys/modelQueryKeys'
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
    read: readFavorites,
  }))
}

async function readFavorites(api: OmbrixClient, call?: CallOptions) {
  try {
    return favoriteNamesFromPayload((await api.getCurrentUserFavoriteModels(call)).models)
  } catch (error) {
    // Nobody has favourites before choosing the first.
    if (isClientError(error) && error.status === 404) return []
    throw error
  }
}

type Change = (names: string[]) => string[]

/** The service only takes whole lists, so each change is made to the list as it is by then. */
export function useChangeFavoriteModelsMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ change: Change; undo: Change }, string[]>({
    mutationKey: favoriteModelsQueryKeys.update(),
    scope: { id: 'favorite-models' },
    async request(api, { change }) {
      const models = favoritePayloadFromNames(change(await readFavorites(api)))
      return favoriteNamesFromPayload((await api.setFavoriteModels({ models })).models)
    },
    optimistic: (uid, { change, undo }) =>
      optimisticChange<string[]>(queryClient, {
        uid,
        concerns: favoriteModelsQueryKeys.list(uid),
        apply: change,
        revert: undo,
      }),
    async succeed(uid, names) {
      // A later change is on its way, and its response includes this one.
      if (queryClient.isMutating({ mutationKey: favoriteModelsQueryKeys.update() }) > 1) return
      const queryKey = favoriteModelsQueryKeys.list(uid)
      await queryClient.cancelQueries({ queryKey, exact: true })
      queryClient.setQueryData(queryKey, names)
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
  const { canQueryPrivateApi } = useAuthState()
  const { data } = useFavoriteModelsQuery()
  const { mutateAsync } = useChangeFavoriteModelsMutation()
  const haptics = useHaptics()
  const { toast } = useHapticToast()

  async function save(change: Change, undo: Change) {
    try {
      await mutateAsync({ change, undo })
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
      const add: Change = (names) => (names.includes(name) ? names : [...names, name])
      const remove: Change = (names) => names.filter((other) => other !== name)
      await (isFavorite(name) ? save(remove, add) : save(add, remove))
    },
    /** Resolves once the service has stored or refused the order. */
    async reorderFavorites(order: readonly string[]) {
      const previous = data.value
      if (!canQueryPrivateApi.value || !previous) return
      const inOrder = (keys: readonly string[]) => (names: string[]) =>
        reorderByKeys(names, keys, (name) => name)
      if (inOrder(order)(previous).some((name, index) => name !== previous[index]))
        await save(inOrder(order), inOrder(previous))
    },
  }
}
