import { ClientError } from '@api/ClientError'
import type { ModelEntry } from '@api/records'
import { useQuery } from '@tanstack/vue-query'
import { requireApiEndpoint } from '@/foundation/runtime/runtimeConfig'
import { useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { modelsQueryKeys, publicModelsQueryKeys } from '../account/accountQueryKeys'
import { MINUTE_MS, type ReactiveFlag, type ReactiveId, usePrivateQuery } from '../cache/usePrivateQuery'
import { readCatalogue } from './readCatalogue'

export function useModelsQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<ModelEntry[]>({ enabled }, (uid) => ({
    queryKey: modelsQueryKeys.list(uid),
    read: async (api, call) => readCatalogue(await api.getAllModelsHttp(call)),
    staleMinutes: 5,
    store: 'models',
  }))
}

/** Which models the signed-in person may use in a workspace. */
export function useAccessibleModelsQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<{ modelName: string }[]>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: modelsQueryKeys.accessible(uid, id),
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
  return useQuery<ModelEntry[]>(
    {
      queryKey: publicModelsQueryKeys.list(),
      queryFn: readPublicCatalogue,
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

async function readPublicCatalogue({ signal }: { signal: AbortSignal }): Promise<ModelEntry[]> {
  const response = await fetch(new URL('/models', requireApiEndpoint()), { signal }).catch((cause) => {
    throw signal.aborted ? cause : new ClientError('network', 'network', { cause })
  })
  const { status } = response
  if (!response.ok) throw new ClientError('http', `http-${status}`, { status })
  const { data } = await response.json()
  return readCatalogue(data)
}
