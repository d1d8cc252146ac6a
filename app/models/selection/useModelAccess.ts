import { isAutoModel } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { computed, toValue } from 'vue'
import type { ReactiveId } from '@/server-state/cache/usePrivateQuery'
import { useAccessibleModelsQuery } from '@/server-state/models/modelQueries'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'

/** Whether the signed-in person may use a model in a workspace; the current one unless another is given. */
export function useModelAccess(workspaceId: ReactiveId = useCurrentWorkspace().currentWorkspaceId) {
  const { data: accessible } = useAccessibleModelsQuery(workspaceId)
  const { data: workspaces } = useWorkspaceListQuery()
  /** Empty if the workspace allows every model, null until it is loaded. */
  const allowedModelIds = computed(
    () => workspaces.value?.find(({ id }) => id === toValue(workspaceId))?.whiteList ?? null,
  )

  function sendAccessFor({ id, name }: Pick<ModelEntry, 'id' | 'name'>): 'ok' | 'loading' | 'inaccessible' {
    if (isAutoModel(id) || isAutoModel(name)) return 'ok'
    if (!accessible.value) return 'loading'
    return accessible.value.some(({ modelName }) => modelName === name) ? 'ok' : 'inaccessible'
  }

  return { sendAccessFor, allowedModelIds }
}
