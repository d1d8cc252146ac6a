import type { CouncilPreset } from '@api/records'
import { councilQueryKeys } from '../query-keys/laboratoryQueryKeys'
import { COUNCIL_HISTORY_SCOPE } from '../query-keys/messageQueryKeys'
import { createLaboratory } from './createLaboratory'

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
