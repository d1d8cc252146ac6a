import { operation } from '../operation'
import type { ConversationListPage, CouncilPreset, Lab, LabMessagePage, ResearchConfig } from '../records'

interface Page {
  page: number
  limit: number
}

const list = (query: Page) => ({ query: { ...query } })
const messages = (conversationId: string, query: Page) => ({
  params: { conversationId },
  query: { ...query },
})

export interface AskCouncilRequest {
  trackingId: string
  preset: string
  prompt: string
  useWebSearch: boolean
  conversationId?: string
  attachments?: string[]
}

export interface AskResearchRequest {
  trackingId: string
  prompt: string
  researchModel: string
  synthesisModel: string
  depth: number
  breadth: number
  useWebSearch: boolean
  conversationId?: string
  attachments?: string[]
}

export const laboratoryOperations = {
  getCouncil: operation<Lab>()('GET', '/council', () => ({})),
  initializeCouncil: operation<Lab>()('POST', '/council', () => ({})),
  getCouncilPresets: operation<CouncilPreset[]>()('GET', '/council/presets', () => ({})),
  getCouncilConversations: operation<ConversationListPage>()('GET', '/council/conversations', list),
  getCouncilConversationMessages: operation<LabMessagePage>()(
    'GET',
    '/council/conversations/:conversationId/messages',
    messages,
  ),
  askCouncil: operation<void>()('POST', '/council/ask', (body: AskCouncilRequest) => ({ body })),

  getAgenticResearch: operation<Lab>()('GET', '/research', () => ({})),
  initializeAgenticResearch: operation<Lab>()('POST', '/research', () => ({})),
  getAgenticResearchConfig: operation<ResearchConfig>()('GET', '/research/config', () => ({})),
  getAgenticResearchConversations: operation<ConversationListPage>()('GET', '/research/conversations', list),
  getAgenticResearchConversationMessages: operation<LabMessagePage>()(
    'GET',
    '/research/conversations/:conversationId/messages',
    messages,
  ),
  askAgenticResearch: operation<void>()('POST', '/research/ask', (body: AskResearchRequest) => ({ body })),
}
