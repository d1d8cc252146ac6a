import type { OmbrixClient } from '@api/client'
import type { Conversation } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { forgetConversationState } from '../removal/forgotten'
import { markOwnDeletion } from '../removal/ownDeletions'
import { dropConversation } from './conversationRemoval'
import {
  insertCreatedConversation,
  moveConversationInCache,
  persistConversationRecords,
} from './conversationWriters'
import { optimisticConversationFields, optimisticConversationRemoval } from './optimisticConversation'

type FirstArgument<Name extends keyof OmbrixClient> = Parameters<OmbrixClient[Name]>[0]

export function useUpdateConversationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ conversationId: string; data: { title?: string } }>({
    scope: { id: 'conversation-titles' },
    request: (api, { conversationId, data }) => api.updateConversation(conversationId, data),
    optimistic: (uid, { conversationId, data }) =>
      optimisticConversationFields(queryClient, uid, conversationId, data),
    succeed: (uid, _, { conversationId }) => persistConversationRecords(queryClient, uid, conversationId),
  })
}

export function usePinConversationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ conversationId: string; isPinned: boolean }>({
    scope: { id: 'conversation-pins' },
    async request(api, { conversationId, isPinned }) {
      // The service only toggles, and another device may have done it already.
      if ((await api.getSingleConversation(conversationId)).isPinned !== isPinned)
        await api.prioritizeConversation(conversationId)
    },
    optimistic: (uid, { conversationId, isPinned }) =>
      optimisticConversationFields(queryClient, uid, conversationId, {
        isPinned,
        pinnedAt: isPinned ? new Date().toISOString() : null,
      }),
    succeed: (uid, _, { conversationId }) => persistConversationRecords(queryClient, uid, conversationId),
  })
}

/** Also removes what this device stores about the conversation. */
export function useDeleteConversationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<string>({
    request: (api, conversationId) => api.deleteConversation(conversationId),
    optimistic: (uid, conversationId) =>
      markOwnDeletion(conversationId, optimisticConversationRemoval(queryClient, uid, conversationId)),
    succeed(uid, _, conversationId) {
      deletedRecordsOf(queryClient).conversations.add(conversationId)
      forgetConversationState(conversationId, true)
      return dropConversation(queryClient, uid, conversationId)
    },
  })
}

export function useMoveConversationToFolderMutation() {
  const move = useMove()
  return usePrivateMutation<FirstArgument<'moveConversationToFolder'>>({
    request: (api, variables) => api.moveConversationToFolder(variables),
    succeed: (uid, _, { conversationId, folderId }) => move(uid, conversationId, folderId),
  })
}

/** Moves the conversation to the root of its workspace. */
export function useRemoveConversationFromFolderMutation() {
  const move = useMove()
  return usePrivateMutation<string>({
    request: (api, conversationId) => api.removeConversationFromFolder(conversationId),
    succeed: (uid, _, conversationId) => move(uid, conversationId, null),
  })
}

/** Resolves to the exported file. */
export function useExportConversationMutation() {
  return usePrivateMutation<FirstArgument<'exportConversation'>, Blob>({
    request: (api, variables) => api.exportConversation(variables),
  })
}

/** Resolves to a new conversation that continues from the given answer. */
export function useBranchConversationMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<FirstArgument<'branchConversation'>, Conversation>({
    request: (api, variables) => api.branchConversation(variables),
    succeed: (uid, conversation) => insertCreatedConversation(queryClient, uid, conversation),
  })
}

/** Saves an edited compaction summary. Fails with 409 if it has changed meanwhile. */
export function useUpdateConversationHistoryMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<FirstArgument<'updateConversationHistory'>>({
    request: (api, variables) => api.updateConversationHistory(variables),
    succeed: (uid, _, { conversationId }) =>
      queryClient.invalidateQueries({ queryKey: conversationQueryKeys.detail(uid, conversationId) }),
  })
}

function useMove() {
  const queryClient = useService('$queryClient')
  return (uid: string, conversationId: string, parentId: string | null) =>
    moveConversationInCache(queryClient, uid, { conversationId, parentId })
}
