import type { ResearchConfig } from '../../api/records'
import {
  createLaboratoryQueries,
  flattenLabConversations,
  flattenLabHistory,
} from './laboratory/createLaboratory'
import { researchQueryKeys } from './laboratoryQueryKeys'
import { RESEARCH_HISTORY_SCOPE } from './messageQueryKeys'
import { type ReactiveFlag, usePrivateQuery } from './usePrivateQuery'

const research = createLaboratoryQueries({
  keys: researchQueryKeys,
  historyScope: RESEARCH_HISTORY_SCOPE,
  requests: (api) => ({
    readLab: api.getAgenticResearch,
    readConversations: api.getAgenticResearchConversations,
    readMessages: api.getAgenticResearchConversationMessages,
  }),
})

export const useResearchLabQuery = research.useLabQuery
export const useResearchConversationsQuery = research.useConversationsQuery
export const useResearchConversationHistoryQuery = research.useConversationHistoryQuery
export const flattenResearchConversations = flattenLabConversations
export const flattenResearchHistory = flattenLabHistory

export function useResearchConfigQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<ResearchConfig>({ enabled }, (uid) => ({
    queryKey: researchQueryKeys.config(uid),
    read: (api, call) => api.getAgenticResearchConfig(call),
  }))
}
