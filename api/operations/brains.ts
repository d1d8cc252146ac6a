import { orNull } from '../checks'
import { operation } from '../operation'
import { brain, brainAttachment, brainEntry, brainGraph, brainListPage, brainSearch } from '../recordSchemas'
import type { BrainEntry } from '../records'

const one = (brainId: string) => ({ params: { brainId } })
const entry = (entryId: string) => ({ params: { entryId } })
const conversation = (conversationId: string) => ({ params: { conversationId } })

export const brainOperations = {
  list: operation(brainListPage)(
    'GET',
    '/workspaces/:workspaceId/brains',
    (workspaceId: string, query: { page: number; limit: number }) => ({
      params: { workspaceId },
      query: { ...query },
    }),
  ),
  create: operation(brain, { isCreation: true })(
    'POST',
    '/brains',
    (body: { workspaceId: string; name: string; description?: string }) => ({ body }),
  ),
  update: operation(brain)(
    'PATCH',
    '/brains/:brainId',
    (brainId: string, body: { name?: string; description?: string | null }) => ({
      params: { brainId },
      body,
    }),
  ),
  deleteBrain: operation()('DELETE', '/brains/:brainId', one),
  getBrain: operation(brain)('GET', '/brains/:brainId', one),
  getGraph: operation(brainGraph)('GET', '/brains/:brainId/graph', one),
  searchEntries: operation(brainSearch)(
    'GET',
    '/brains/:brainId/search',
    (brainId: string, query: { query: string; limit: number }) => ({
      params: { brainId },
      query: { ...query },
    }),
  ),
  getEntry: operation(brainEntry)('GET', '/brain-entries/:entryId', entry),
  updateEntry: operation(brainEntry)(
    'PATCH',
    '/brain-entries/:entryId',
    (entryId: string, body: Partial<Pick<BrainEntry, 'title' | 'content' | 'archived'>>) => ({
      params: { entryId },
      body,
    }),
  ),
  deleteEntry: operation()('DELETE', '/brain-entries/:entryId', entry),
  deleteLink: operation()('DELETE', '/brain-links/:linkId', (linkId: string) => ({
    params: { linkId },
  })),
  getConversationBrain: operation(orNull(brainAttachment))(
    'GET',
    '/conversations/:conversationId/brain',
    conversation,
  ),
  linkBrainToConversation: operation(brainAttachment)(
    'PUT',
    '/conversations/:conversationId/brain',
    (conversationId: string, body: { brainId: string }) => ({ params: { conversationId }, body }),
  ),
  /** Returns the removed attachment. */
  unlinkBrainFromConversation: operation(orNull(brainAttachment))(
    'DELETE',
    '/conversations/:conversationId/brain',
    conversation,
  ),
}
