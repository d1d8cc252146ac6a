import type { Workspace } from '@api/records'
import type { Query, QueryClient } from '@tanstack/vue-query'
import { write } from '../cache/cacheWriters'
import { persistenceOf, persistQueries } from '../cache/persistence'
import { readAgain } from '../cache/readAgain'
import { dropConversation } from '../conversations/conversationRemoval'
import { findCachedConversation } from '../conversations/optimisticConversation'
import { useSelectedConversation } from '../conversations/useSelectedConversation'
import { showNotice } from '../notices/noticeBoard'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'
import { parseWorkspaceQueryKey, workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import { forgetConversationState, forgetWorkspaceState } from '../removal/forgotten'
import { isOwnDeletion, markOwnDeletion } from '../removal/ownDeletions'
import { useMessageSendState } from '../sending/useMessageSendState'
import { useConversationStreamRuntime } from '../stream/useConversationStreamRuntime'
import { clearSelectedWorkspaceIf } from '../workspaces/useCurrentWorkspace'
import { accessScopeOf, classifyAccessError } from './accessErrors'
import { purgeWorkspace } from './workspacePurge'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $accessLossReconciler: AccessLossReconciler
  }
}

export type AccessLossReconciler = ReturnType<typeof createAccessLossReconciler>

interface Options {
  queryClient: QueryClient
  /** Called when the open conversation is gone: opens a new chat. */
  leaveConversation: () => void
}

/** Removes cached data that the person can no longer access. */
export function createAccessLossReconciler({ queryClient, leaveConversation }: Options) {
  const runs = new Map<string, Promise<void>>()

  /** Several failed requests and events may report the same loss; they share one run. */
  function once(name: string, work: () => Promise<void>): Promise<void> {
    const running = runs.get(name) ?? work().finally(() => runs.delete(name))
    runs.set(name, running)
    return running
  }

  const listedWorkspaces = (uid: string) =>
    queryClient.getQueryData<Workspace[]>(workspaceQueryKeys.list(uid))

  /** All that were listed. The list may be read again before anybody asks what is missing. */
  const known = new Map<string, Workspace>()
  queryClient.getQueryCache().subscribe(({ type, query }) => {
    if (parseWorkspaceQueryKey(query.queryKey)?.kind !== 'list') return
    if (type === 'removed') known.clear()
    const workspaces: Workspace[] = query.state.data ?? []
    if (type === 'updated') for (const workspace of workspaces) known.set(workspace.id, workspace)
  })

  /** In a workspace without other members, a deletion elsewhere was made by this user on another device. */
  const isAloneIn = (uid: string, workspaceId: string) =>
    listedWorkspaces(uid)?.some(({ id, members }) => id === workspaceId && members.length === 1) ?? false

  /**
   * Refetches the workspace list to confirm the loss. Without an id, every workspace missing from it is
   * lost.
   */
  function handleWorkspaceAccessLost(uid: string, workspaceId?: string) {
    return once(`workspace:${uid}:${workspaceId ?? '*'}`, async () => {
      const queryKey = workspaceQueryKeys.list(uid)
      await readAgain(queryClient, { queryKey, exact: true, refetchType: 'all' })
      const after = listedWorkspaces(uid)?.map(({ id }) => id)
      // The person has signed out meanwhile.
      if (!after) return
      await persistQueries(queryClient, { queryKey, exact: true })
      const lost = (workspaceId ? [workspaceId] : [...known.keys()]).filter((id) => !after.includes(id))
      for (const id of lost) {
        const workspace = known.get(id)
        await forgetWorkspace(uid, id)
        // Only its owner can delete a workspace: it was done on another device.
        const isNews = workspace && workspace.ownerId !== uid
        if (isNews && !isOwnDeletion(id)) showNotice((board) => board.workspaceLost(workspace.name))
      }
    })
  }

  /** The person has deleted or left the workspace. */
  function handleWorkspaceDeparture(uid: string, workspaceId: string) {
    markOwnDeletion(workspaceId).succeed()
    return once(`workspace-departure:${uid}:${workspaceId}`, async () => {
      const queryKey = workspaceQueryKeys.list(uid)
      write<Workspace[]>(queryClient, uid, queryKey, (workspaces) =>
        workspaces.filter(({ id }) => id !== workspaceId),
      )
      await persistQueries(queryClient, { queryKey, exact: true })
      await forgetWorkspace(uid, workspaceId)
    })
  }

  async function forgetWorkspace(uid: string, workspaceId: string) {
    known.delete(workspaceId)
    const purge = purgeWorkspace(queryClient, uid, workspaceId)
    const sends = useMessageSendState()
    const conversationIds = new Set([...purge.conversationIds, ...sends.conversationsIn(workspaceId)])
    useConversationStreamRuntime().forgetConversations(conversationIds)
    forgetWorkspaceState({
      uid,
      workspaceId,
      conversationIds: [...conversationIds],
      isOwnDeletion: isOwnDeletion(workspaceId),
    })
    sends.forgetWorkspace(workspaceId)
    clearSelectedWorkspaceIf(workspaceId)
    closeConversation(conversationIds)
    await purge.finished
  }

  function handleConversationAccessLost(uid: string, conversationId: string) {
    return once(`conversation:${uid}:${conversationId}`, async () => {
      const {
        title,
        parentId = '',
        workspaceId = '',
      } = findCachedConversation(queryClient, uid, conversationId) ?? {}
      const isOwn = [conversationId, parentId, workspaceId].some(isOwnDeletion)
      const dropping = dropConversation(queryClient, uid, conversationId)
      useConversationStreamRuntime().forgetConversations(new Set([conversationId]))
      const isOpen = useSelectedConversation().selectedConversationId.value === conversationId
      forgetConversationState(conversationId, isOwn || (!isOpen && isAloneIn(uid, workspaceId)), title)
      const wasOpen = closeConversation(new Set([conversationId]))
      if (wasOpen && !isOwn) showNotice((board) => board.conversationLost())
      await dropping
    })
  }

  function closeConversation(conversationIds: ReadonlySet<string>): boolean {
    const { selectedConversationId, setSelectedConversationId } = useSelectedConversation()
    if (!selectedConversationId.value || !conversationIds.has(selectedConversationId.value)) return false
    setSelectedConversationId(null)
    leaveConversation()
    return true
  }

  function handleFolderAccessLost(uid: string, folderId: string) {
    return once(`folder:${uid}:${folderId}`, async () => {
      queryClient.removeQueries({ queryKey: conversationQueryKeys.folder(uid, folderId), type: 'inactive' })
      await Promise.all([
        queryClient.invalidateQueries({ queryKey: folderQueryKeys.byUser(uid) }),
        persistenceOf(queryClient).folder.removePersistedQueries({
          queryKey: folderQueryKeys.byUser(uid),
          predicate: ({ data }) => Array.isArray(data) && data.some(({ id }) => id === folderId),
          invalidationKey: `folder-remove:${uid}:${folderId}`,
        }),
      ])
    })
  }

  return {
    handleWorkspaceAccessLost,
    handleWorkspaceDeparture,
    handleConversationAccessLost,
    handleFolderAccessLost,

    onQueryCacheError(error: unknown, { queryKey }: Pick<Query<unknown, unknown>, 'queryKey'>) {
      const kind = classifyAccessError(error)
      const scope = kind && accessScopeOf(queryKey, kind)
      if (scope?.kind === 'workspace') return handleWorkspaceAccessLost(scope.uid, scope.workspaceId)
      if (scope?.kind === 'conversation') return handleConversationAccessLost(scope.uid, scope.conversationId)
      if (scope?.kind === 'folder') return handleFolderAccessLost(scope.uid, scope.folderId)
    },

    /** The screen offered an action on something that is gone, so its list is refetched. */
    onMutationCacheError(error: unknown) {
      const kind = classifyAccessError(error)
      return queryClient.invalidateQueries({
        predicate: ({ queryKey: [domain, , list] }) => domain === kind && list === 'list',
      })
    },
  }
}
