import type { AskCouncilRequest } from '@api/operations/laboratory'
import type { CouncilPreset } from '@api/records'
import { COUNCIL_HISTORY_SCOPE } from '../messages/messageQueryKeys'
import { createLaboratory } from './createLaboratory'
import { councilQueryKeys } from './laboratoryQueryKeys'

export const council = createLaboratory<AskCouncilRequest, CouncilPreset[]>({
  keys: { ...councilQueryKeys, settings: councilQueryKeys.presets },
  historyScope: COUNCIL_HISTORY_SCOPE,
  outdatedSettingsCode: 'COUNCIL_PRESET_NOT_AVAILABLE',
  requests: (api) => ({
    readLab: api.getCouncil,
    readSettings: api.getCouncilPresets,
    readConversations: api.getCouncilConversations,
    readMessages: api.getCouncilConversationMessages,
    initialize: api.initializeCouncil,
    ask: api.askCouncil,
  }),
})
