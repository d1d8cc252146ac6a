import type { AskCouncilRequest } from '@api/operations/laboratory'
import type { CouncilPreset } from '@api/records'
import { type ReactiveFlag, usePrivateQuery } from '../cache/usePrivateQuery'
import { COUNCIL_HISTORY_SCOPE } from '../messages/messageQueryKeys'
import { createLaboratory, flattenLabConversations, flattenLabHistory } from './createLaboratory'
import {
  useDeleteLabConversationMutation,
  useRenameLabConversationMutation,
  useToggleLabConversationPinMutation,
} from './labConversations'
import { councilQueryKeys } from './laboratoryQueryKeys'

const council = createLaboratory<AskCouncilRequest>({
  keys: councilQueryKeys,
  historyScope: COUNCIL_HISTORY_SCOPE,
  requests: (api) => ({
    readLab: api.getCouncil,
    readConversations: api.getCouncilConversations,
    readMessages: api.getCouncilConversationMessages,
    initialize: api.initializeCouncil,
    ask: api.askCouncil,
  }),
})

export const useCouncilLabQuery = council.useLabQuery
export const useCouncilConversationsQuery = council.useConversationsQuery
export const useCouncilConversationHistoryQuery = council.useConversationHistoryQuery
export const useInitializeCouncilMutation = council.useInitializeMutation
export const useAskCouncilMutation = council.useAskMutation
export const useRenameCouncilConversationMutation = useRenameLabConversationMutation
export const useToggleCouncilConversationPinMutation = useToggleLabConversationPinMutation
export const useDeleteCouncilConversationMutation = useDeleteLabConversationMutation
export const invalidateCouncilConversations = council.invalidateConversations
export const isCouncilConversationCached = council.isConversationCached
export const flattenCouncilConversations = flattenLabConversations
export const flattenCouncilHistory = flattenLabHistory

export function useCouncilPresetsQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<CouncilPreset[]>({ enabled }, (uid) => ({
    queryKey: councilQueryKeys.presets(uid),
    read: (api, call) => api.getCouncilPresets(call),
  }))
}
