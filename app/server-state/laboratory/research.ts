import type { AskResearchRequest } from '@api/operations/laboratory'
import type { ResearchConfig } from '@api/records'
import { type ReactiveFlag, usePrivateQuery } from '../cache/usePrivateQuery'
import { RESEARCH_HISTORY_SCOPE } from '../messages/messageQueryKeys'
import { createLaboratory, flattenLabConversations, flattenLabHistory } from './createLaboratory'
import {
  useDeleteLabConversationMutation,
  useRenameLabConversationMutation,
  useToggleLabConversationPinMutation,
} from './labConversations'
import { researchQueryKeys } from './laboratoryQueryKeys'

const research = createLaboratory<AskResearchRequest>({
  keys: researchQueryKeys,
  historyScope: RESEARCH_HISTORY_SCOPE,
  requests: (api) => ({
    readLab: api.getAgenticResearch,
    readConversations: api.getAgenticResearchConversations,
    readMessages: api.getAgenticResearchConversationMessages,
    initialize: api.initializeAgenticResearch,
    ask: api.askAgenticResearch,
  }),
})

export const useResearchLabQuery = research.useLabQuery
export const useResearchConversationsQuery = research.useConversationsQuery
export const useResearchConversationHistoryQuery = research.useConversationHistoryQuery
export const useInitializeResearchMutation = research.useInitializeMutation
export const useAskResearchMutation = research.useAskMutation
export const useRenameResearchConversationMutation = useRenameLabConversationMutation
export const useToggleResearchConversationPinMutation = useToggleLabConversationPinMutation
export const useDeleteResearchConversationMutation = useDeleteLabConversationMutation
export const invalidateResearchConversations = research.invalidateConversations
export const isResearchConversationCached = research.isConversationCached
export const flattenResearchConversations = flattenLabConversations
export const flattenResearchHistory = flattenLabHistory

export function useResearchConfigQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<ResearchConfig>({ enabled }, (uid) => ({
    queryKey: researchQueryKeys.config(uid),
    read: (api, call) => api.getAgenticResearchConfig(call),
  }))
}
