import type { ModelEntry, Workspace } from '@api/records'
import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import type { ComposerNotice } from '@/composer/notice/ComposerNotice'
import { isModelAllowed, modelOutage } from '@/models/catalogue/modelRecords'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'

interface NoticeInput {
  workspaces: readonly Workspace[] | undefined
  workspaceId: string | null | undefined
  isAsking: boolean
  model: Partial<ModelEntry> & Pick<ModelEntry, 'id' | 'name' | 'displayName'>
}

/** Why nothing can be sent as things stand, or null. */
function composerNotice({ workspaces, workspaceId, isAsking, model }: NoticeInput): ComposerNotice | null {
  if (!workspaces) return null
  if (!workspaces.length) return { code: 'no-workspace', owner: 'workspace' }
  const workspace = workspaces.find(({ id }) => id === workspaceId)
  if (!workspace) return null
  if (!workspace.enabled) return { code: 'workspace-disabled', owner: 'workspace' }
  if (!isAsking) return null

  const about = { owner: 'model', modelName: model.displayName || model.name } as const
  if (modelOutage(model)) return { code: 'model-outage', ...about }
  return isModelAllowed(model, workspace.whiteList) ? null : { code: 'model-not-allowed', ...about }
}

interface ComposerNoticeOptions {
  isAsking: MaybeRefOrGetter<boolean>
  workspaceId: MaybeRefOrGetter<string | null | undefined>
}

export function useComposerNotice({ isAsking, workspaceId }: ComposerNoticeOptions) {
  const { data: workspaces } = useWorkspaceListQuery()
  const { currentModel } = useSelectedModel()
  const notice = computed(() =>
    composerNotice({
      workspaces: workspaces.value,
      workspaceId: toValue(workspaceId),
      isAsking: toValue(isAsking),
      model: currentModel.value,
    }),
  )
  return { notice }
}
