import { operation } from '../operation'
import type {
  Brain,
  BrainEntry,
  BrainEntrySearchResult,
  BrainGraph,
  BrainListPage,
  ConversationBrainAttachment,
} from '../records'

const one = (brainId: string) => ({ params: { brainId } })
const entry = (entryId: string) => ({ params: { entryId } })
const conversation = (conversationId: string) => ({ params: { conversationId } })

export const brainOperations = {
  list: operation<BrainListPage>()(
    'GET',
    '/workspaces/:workspaceId/brains',
    (workspaceId: string, query: { page: number; limit: number }) => ({
      params: { workspaceId },
      query: { ...query },
    }),
  ),
  create: operation<Brain>({ isCreation: true })(
    'POST',
    '/brains',
    (body: { workspaceId: string; name: string; description?: string }) => ({ body }),
  ),
  update: operation<Brain>()(
    'PATCH',
    '/brains/:brainId',
    (brainId: string, body: { name?: string; description?: string | null }) => ({
      params: { brainId },
      body,
    }),
  ),
  deleteBrain: operation<void>()('DELETE', '/brains/:brainId', one),
  getBrain: operation<Brain>()('GET', '/brains/:brainId', one),
  getGraph: operation<BrainGraph>()('GET', '/brains/:brainId/graph', one),
  searchEntries: operation<BrainEntrySearchResult>()(
    'GET',
    '/brains/:brainId/search',
    (brainId: string, query: { query: string; limit: number }) => ({
      params: { brainId },
      query: { ...query },
    }),
  ),
  getEntry: operation<BrainEntry>()('GET', '/brain-entries/:entryId', entry),
  updateEntry: operation<BrainEntry>()(
    'PATCH',
    '/brain-entries/:entryId',
    (entryId: string, body: Partial<Pick<BrainEntry, 'title' | 'content' | 'archived'>>) => ({
      params: { entryId },
      body,
    }),
  ),
  deleteEntry: operation<void>()('DELETE', '/brain-entries/:entryId', entry),
  deleteLink: operation<void>()('DELETE', '/brain-links/:linkId', (linkId: string) => ({
    params: { linkId },
  })),
  getConversationBrain: operation<ConversationBrainAttachment | null>()(
    'GET',
    '/conversations/:conversationId/brain',
    conversation,
  ),
  linkBrainToConversation: operation<ConversationBrainAttachment>()(
    'PUT',
    '/conversations/:conversationId/brain',
    (conversationId: string, body: { brainId: string }) => ({ params: { conversationId }, body }),
  ),
  /** Returns the removed attachment. */
  unlinkBrainFromConversation: operation<ConversationBrainAttachment | null>()(
    'DELETE',
    '/conversations/:conversationId/brain',
    conversation,
  ),
}
