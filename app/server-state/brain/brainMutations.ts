import type { OmbrixClient } from '@api/client'
import type { Brain, BrainEntry, ConversationBrainAttachment } from '@api/records'
import type { Mutation, QueryClient } from '@tanstack/vue-query'
import { useService } from '@/foundation/runtime/services'
import { write } from '../cache/cacheWriters'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { brainQueryKeys } from '../query-keys/brainQueryKeys'
import {
  applyBrainCreated,
  applyBrainDeleted,
  applyBrainEntryDeleted,
  applyBrainLinkDeleted,
  applyBrainUpdated,
  renameEntry,
} from './brainWriters'

type Changes<Name extends 'update' | 'updateEntry'> = Parameters<OmbrixClient[Name]>[1]
type Attachment = ConversationBrainAttachment | null
type AttachmentVariables = string | { conversationId: string }
interface BrainDeletion {
  brainId: string
  workspaceId: string
  name: string
}

/** Shared by attach and detach, so that a screen can watch both. */
const BRAIN_ATTACHMENT_MUTATION_KEY = ['brain-attachment']
const BRAIN_DELETION_MUTATION_KEY = ['brain-deletion']

export function useCreateBrainMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<Parameters<OmbrixClient['create']>[0], Brain>({
    request: (api, variables) => api.create(variables),
    succeed: (uid, brain) => applyBrainCreated(queryClient, uid, brain),
  })
}

export function useUpdateBrainMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ brainId: string; workspaceId: string; data: Changes<'update'> }, Brain>({
    request: (api, { brainId, data }) => api.update(brainId, data),
    succeed: (uid, brain) => applyBrainUpdated(queryClient, uid, { brainId: brain.id, ...brain }),
  })
}

export function useDeleteBrainMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<BrainDeletion>({
    mutationKey: BRAIN_DELETION_MUTATION_KEY,
    request: (api, { brainId }) => api.deleteBrain(brainId),
    succeed: (uid, _, brain) => applyBrainDeleted(queryClient, uid, brain),
  })
}

export function useLinkBrainMutation() {
  return useAttachmentMutation<{ conversationId: string; brainId: string }>(
    (api, { conversationId, brainId }) => api.linkBrainToConversation(conversationId, { brainId }),
  )
}

/** Takes the conversation's id. */
export function useUnlinkBrainMutation() {
  return useAttachmentMutation<string>(async (api, conversationId) => {
    await api.unlinkBrainFromConversation(conversationId)
    return null
  })
}

/** For `useIsMutating`: what is being attached to or detached from the conversation. */
export function brainAttachmentMutationFilter(conversationId: string | null | undefined) {
  return {
    mutationKey: BRAIN_ATTACHMENT_MUTATION_KEY,
    predicate: ({ state }: Mutation) =>
      Boolean(conversationId) && conversationOf(state.variables as AttachmentVariables) === conversationId,
  }
}

const OWN_CHANGE_MS = 5000
const isUnderWay = ({ state }: Mutation) =>
  state.status === 'pending' || (state.status === 'success' && Date.now() - state.submittedAt < OWN_CHANGE_MS)

/** Whether this window deletes the Brain of that name, or has just done so. */
export const isDeletingBrain = (queryClient: QueryClient, name: string) =>
  queryClient
    .getMutationCache()
    .findAll({ mutationKey: BRAIN_DELETION_MUTATION_KEY })
    .some((mutation) => isUnderWay(mutation) && (mutation.state.variables as BrainDeletion).name === name)

/** Whether this window changes the conversation's Brain, or has just done so. */
export const isChangingBrain = (queryClient: QueryClient, conversationId: string) =>
  queryClient.getMutationCache().findAll(brainAttachmentMutationFilter(conversationId)).some(isUnderWay)

export function useUpdateBrainEntryMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ entryId: string; brainId: string; data: Changes<'updateEntry'> }, BrainEntry>({
    request: (api, { entryId, data }) => api.updateEntry(entryId, data),
    succeed(uid, entry, { brainId }) {
      write<BrainEntry>(queryClient, uid, brainQueryKeys.entry(uid, entry.entryId), () => entry)
      renameEntry(queryClient, uid, { brainId, entryId: entry.entryId, title: entry.title })
    },
  })
}

export function useDeleteBrainEntryMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ entryId: string; brainId: string }>({
    request: (api, { entryId }) => api.deleteEntry(entryId),
    succeed: (uid, _, entry) => applyBrainEntryDeleted(queryClient, uid, entry),
  })
}

export function useDeleteBrainLinkMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ linkId: string; brainId: string }>({
    request: (api, { linkId }) => api.deleteLink(linkId),
    succeed: (uid, _, link) => applyBrainLinkDeleted(queryClient, uid, link),
  })
}

function useAttachmentMutation<Variables extends AttachmentVariables>(
  request: (api: OmbrixClient, variables: Variables) => Promise<Attachment>,
) {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<Variables, Attachment>({
    mutationKey: BRAIN_ATTACHMENT_MUTATION_KEY,
    request,
    succeed(uid, attachment, variables) {
      const queryKey = brainQueryKeys.attachment(uid, conversationOf(variables))
      write<Attachment>(queryClient, uid, queryKey, () => attachment)
    },
  })
}

const conversationOf = (variables: AttachmentVariables) =>
  typeof variables === 'object' ? variables.conversationId : variables
