import type { ResearchConfig } from '@api/records'
import { researchQueryKeys } from '../query-keys/laboratoryQueryKeys'
import { RESEARCH_HISTORY_SCOPE } from '../query-keys/messageQueryKeys'
import { createLaboratory } from './createLaboratory'

export const research = createLaboratory<ResearchConfig>({
  keys: { ...researchQueryKeys, settings: researchQueryKeys.config },
  historyScope: RESEARCH_HISTORY_SCOPE,
  requests: (api) => ({
    readLab: api.getAgenticResearch,
    readSettings: api.getAgenticResearchConfig,
    readConversations: api.getAgenticResearchConversations,
    readMessages: api.getAgenticResearchConversationMessages,
    initialize: api.initializeAgenticResearch,
  }),
})
