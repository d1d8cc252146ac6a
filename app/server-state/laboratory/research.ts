import type { ResearchConfig } from '@api/records'
import { RESEARCH_HISTORY_SCOPE } from '../messages/messageQueryKeys'
import { createLaboratory } from './createLaboratory'
import { researchQueryKeys } from './laboratoryQueryKeys'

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
