import type { OmbrixClient } from '@api/client'
import type { Brain, BrainEntry, ConversationBrainAttachment } from '@api/records'
import type { Mutation } from '@tanstack/vue-query'
import { useService } from '@/foundation/runtime/services'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { brainQueryKeys } from './brainQueryKeys'
import {
  applyBrainCreated,
  applyBrainDeleted,
  applyBrainEntryDeleted,
  applyBrainEntryUpdated,
  applyBrainLinkDeleted,
  applyBrainUpdated,
  refresh,
} from './brainWriters'

type Changes<Name extends 'update' | 'updateEntry'> = Parameters<OmbrixClient[Name]>[1]

/** Shared by attaching and detaching, so that a screen can count what is under way. */
const BRAIN_ATTACHMENT_MUTATION_KEY = ['brain-attachment']

export function useCreateBrainMutation() {
  const queryClient = useService('$queryClient')
  const { brain: store } = useService('$persistence')
  return usePrivateMutation<Parameters<OmbrixClient['create']>[0], Brain>({
    request: (api, variables) => api.create(variables),
    succeed: (uid, brain) => applyBrainCreated(queryClient, uid, brain, store),
  })
}

export function useUpdateBrainMutation() {
  const queryClient = useService('$queryClient')
  const { brain: store } = useService('$persistence')
  return usePrivateMutation<{ brainId: string; workspaceId: string; data: Changes<'update'> }, Brain>({
    request: (api, { brainId, data }) => api.update(brainId, data),
    succeed: (uid, brain) => applyBrainUpdated(queryClient, uid, { brainId: brain.id, ...brain }, store),
  })
}

export function useDeleteBrainMutation() {
  const queryClient = useService('$queryClient')
  const { brain: store } = useService('$persistence')
  return usePrivateMutation<{ brainId: string; workspaceId: string }>({
    request: (api, { brainId }) => api.deleteBrain(brainId),
    succeed: (uid, _, brain) => applyBrainDeleted(queryClient, uid, brain, store),
  })
}

export function useLinkBrainMutation() {
  const attach = useAttachmentChange()
  return usePrivateMutation<{ conversationId: string; brainId: string }, ConversationBrainAttachment>({
    mutationKey: BRAIN_ATTACHMENT_MUTATION_KEY,
    request: (api, { conversationId, brainId }) => api.linkBrainToConversation(conversationId, { brainId }),
    succeed: (uid, attachment, { conversationId }) => attach(uid, conversationId, attachment),
  })
}

/** Takes the conversation's id. */
export function useUnlinkBrainMutation() {
  const attach = useAttachmentChange()
  return usePrivateMutation<string, unknown>({
    mutationKey: BRAIN_ATTACHMENT_MUTATION_KEY,
    request: (api, conversationId) => api.unlinkBrainFromConversation(conversationId),
    succeed: (uid, _, conversationId) => attach(uid, conversationId, null),
  })
}

/** For `useIsMutating`: what is being attached to or detached from the conversation. */
export function brainAttachmentMutationFilter(conversationId: string | null | undefined) {
  return {
    mutationKey: BRAIN_ATTACHMENT_MUTATION_KEY,
    predicate({ state }: Mutation) {
      const variables = state.variables as string | { conversationId: string } | undefined
      const target = typeof variables === 'object' ? variables.conversationId : variables
      return Boolean(conversationId) && target === conversationId
    },
  }
}

export function useUpdateBrainEntryMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ entryId: string; brainId: string; data: Changes<'updateEntry'> }, BrainEntry>({
    request: (api, { entryId, data }) => api.updateEntry(entryId, data),
    async succeed(uid, entry, { brainId }) {
      const queryKey = brainQueryKeys.entry(uid, entry.entryId)
      await queryClient.cancelQueries({ queryKey })
      queryClient.setQueryData(queryKey, entry)
      applyBrainEntryUpdated(queryClient, uid, { brainId, entryId: entry.entryId, title: entry.title })
    },
  })
}

export function useDeleteBrainEntryMutation() {
  const queryClient = useService('$queryClient')
  const { brain: store } = useService('$persistence')
  return usePrivateMutation<{ entryId: string; brainId: string }>({
    request: (api, { entryId }) => api.deleteEntry(entryId),
    succeed: (uid, _, entry) => applyBrainEntryDeleted(queryClient, uid, entry, store),
  })
}

export function useDeleteBrainLinkMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ linkId: string; brainId: string }>({
    request: (api, { linkId }) => api.deleteLink(linkId),
    succeed: (uid, _, link) => applyBrainLinkDeleted(queryClient, uid, link),
  })
}

function useAttachmentChange() {
  const queryClient = useService('$queryClient')
  return async (uid: string, conversationId: string, attachment: ConversationBrainAttachment | null) => {
    const queryKey = brainQueryKeys.attachment(uid, conversationId)
    const previous = queryClient.getQueryData<ConversationBrainAttachment | null>(queryKey)
    await queryClient.cancelQueries({ queryKey })
    queryClient.setQueryData(queryKey, attachment)
    // How many conversations use a Brain is part of its record.
    for (const brainId of new Set([previous?.brainId, attachment?.brainId])) {
      if (brainId) refresh(queryClient, brainQueryKeys.detail(uid, brainId))
    }
    const workspaceId = attachment?.workspaceId ?? previous?.workspaceId
    if (workspaceId) refresh(queryClient, brainQueryKeys.list(uid, workspaceId))
  }
}
