import type { CouncilPreset } from '../../api/records'
import {
  createLaboratoryQueries,
  flattenLabConversations,
  flattenLabHistory,
} from './laboratory/createLaboratory'
import { councilQueryKeys } from './laboratoryQueryKeys'
import { COUNCIL_HISTORY_SCOPE } from './messageQueryKeys'
import { type ReactiveFlag, usePrivateQuery } from './usePrivateQuery'

const council = createLaboratoryQueries({
  keys: councilQueryKeys,
  historyScope: COUNCIL_HISTORY_SCOPE,
  requests: (api) => ({
    readLab: api.getCouncil,
    readConversations: api.getCouncilConversations,
    readMessages: api.getCouncilConversationMessages,
  }),
})

export const useCouncilLabQuery = council.useLabQuery
export const useCouncilConversationsQuery = council.useConversationsQuery
export const useCouncilConversationHistoryQuery = council.useConversationHistoryQuery
export const flattenCouncilConversations = flattenLabConversations
export const flattenCouncilHistory = flattenLabHistory

export function useCouncilPresetsQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<CouncilPreset[]>({ enabled }, (uid) => ({
    queryKey: councilQueryKeys.presets(uid),
    read: (api, call) => api.getCouncilPresets(call),
  }))
}
