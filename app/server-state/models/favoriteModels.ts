import type { FavoriteModels } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { persistQueries } from '../cache/persistence'
import { favoriteModelsQueryKeys } from '../query-keys/modelQueryKeys'

/** Ignored while this client saves the list, since that replaces it as a whole. */
export async function applyFavoriteModels(queryClient: QueryClient, uid: string, { models }: FavoriteModels) {
  if (queryClient.isMutating({ mutationKey: favoriteModelsQueryKeys.update() })) return
  const queryKey = favoriteModelsQueryKeys.list(uid)
  const names = models.toSorted((a, b) => a.index - b.index).map(({ modelName }) => modelName)
  await queryClient.cancelQueries({ queryKey })
  queryClient.setQueryData(queryKey, names)
  await persistQueries(queryClient, { queryKey, exact: true })
}
