import { listOf } from '@api/checks'
import { modelEntry } from '@api/recordSchemas'
import type { ModelEntry } from '@api/records'
import { useQuery } from '@tanstack/vue-query'
import { useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { MINUTE_MS, type ReactiveFlag, type ReactiveId, usePrivateQuery } from '../cache/usePrivateQuery'
import { modelsQueryKeys, publicModelsQueryKeys } from '../query-keys/modelQueryKeys'

export function useModelsQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<ModelEntry[]>({ enabled }, (uid) => ({
    queryKey: modelsQueryKeys.list(uid),
    follows: [],
    read: (api, call) => api.getAllModelsHttp(call),
    staleMinutes: 5,
    store: { in: 'models', as: listOf(modelEntry) },
  }))
}

/** Which models the signed-in person may use in a workspace. */
export function useAccessibleModelsQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<{ modelName: string }[]>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: modelsQueryKeys.accessible(uid, id),
    follows: ['workspace'],
    read: (api, call) => api.getAccessibleModelsForMe(id, call),
    staleMinutes: 5,
  }))
}

/** The public catalogue. Disabled for signed-in users. */
export function usePublicModelsQuery() {
  const { canQueryPrivateApi } = useAuthState()
  return usePublicCatalogue(() => !canQueryPrivateApi.value)
}

/** The same for public pages, also for signed-in users. */
export function usePublicModelsPageQuery() {
  return usePublicCatalogue(() => true)
}

function usePublicCatalogue(enabled: () => boolean) {
  const api = useService('$api')
  return useQuery<ModelEntry[]>(
    {
      queryKey: publicModelsQueryKeys.list(),
      queryFn: async ({ signal }) => (await api.getPublicModels({ signal })).data,
      enabled,
      staleTime: 15 * MINUTE_MS,
      gcTime: 30 * MINUTE_MS,
      // Offline, show an error with a retry instead of loading forever.
      networkMode: 'always',
      shallow: true,
    },
    useService('$queryClient'),
  )
}
