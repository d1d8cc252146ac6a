import type { CouncilPreset } from '@api/records'
import { COUNCIL_HISTORY_SCOPE } from '../messages/messageQueryKeys'
import { createLaboratory } from './createLaboratory'
import { councilQueryKeys } from './laboratoryQueryKeys'

export const council = createLaboratory<CouncilPreset[]>({
  keys: { ...councilQueryKeys, settings: councilQueryKeys.presets },
  historyScope: COUNCIL_HISTORY_SCOPE,
  requests: (api) => ({
    readLab: api.getCouncil,
    readSettings: api.getCouncilPresets,
    readConversations: api.getCouncilConversations,
    readMessages: api.getCouncilConversationMessages,
    initialize: api.initializeCouncil,
  }),
})
