import { listOf } from '../checks'
import { change, operation } from '../operation'
import { conversationPage, councilPreset, lab, labMessagePage, researchConfig } from '../recordSchemas'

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
  getCouncil: operation(lab)('GET', '/council', () => ({})),
  initializeCouncil: change(['lab'], lab)('POST', '/council', () => ({})),
  getCouncilPresets: operation(listOf(councilPreset))('GET', '/council/presets', () => ({})),
  getCouncilConversations: operation(conversationPage)('GET', '/council/conversations', list),
  /** Also answers for a research: an address `/chat/<id>` doesn't say which laboratory it belongs to. */
  getCouncilConversationMessages: operation(labMessagePage)(
    'GET',
    '/council/conversations/:conversationId/messages',
    messages,
  ),
  askCouncil: change(['conversation', 'message', 'usage'])(
    'POST',
    '/council/ask',
    (body: AskCouncilRequest) => ({ body }),
  ),

  getAgenticResearch: operation(lab)('GET', '/research', () => ({})),
  initializeAgenticResearch: change(['lab'], lab)('POST', '/research', () => ({})),
  getAgenticResearchConfig: operation(researchConfig)('GET', '/research/config', () => ({})),
  getAgenticResearchConversations: operation(conversationPage)('GET', '/research/conversations', list),
  getAgenticResearchConversationMessages: operation(labMessagePage)(
    'GET',
    '/research/conversations/:conversationId/messages',
    messages,
  ),
  askAgenticResearch: change(['conversation', 'message', 'usage'])(
    'POST',
    '/research/ask',
    (body: AskResearchRequest) => ({ body }),
  ),
}
