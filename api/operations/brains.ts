import { orNull } from '../checks'
import { change, operation } from '../operation'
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
  create: change(['brain'], brain, { isCreation: true })(
    'POST',
    '/brains',
    (body: { workspaceId: string; name: string; description?: string }) => ({ body }),
  ),
  update: change(['brain'], brain)(
    'PATCH',
    '/brains/:brainId',
    (brainId: string, body: { name?: string; description?: string | null }) => ({
      params: { brainId },
      body,
    }),
  ),
  deleteBrain: change(['brain', 'brain-entry', 'brain-attachment'])('DELETE', '/brains/:brainId', one),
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
  updateEntry: change(['brain-entry'], brainEntry)(
    'PATCH',
    '/brain-entries/:entryId',
    (entryId: string, body: Partial<Pick<BrainEntry, 'title' | 'content' | 'archived'>>) => ({
      params: { entryId },
      body,
    }),
  ),
  deleteEntry: change(['brain', 'brain-entry'])('DELETE', '/brain-entries/:entryId', entry),
  deleteLink: change(['brain-entry'])('DELETE', '/brain-links/:linkId', (linkId: string) => ({
    params: { linkId },
  })),
  getConversationBrain: operation(orNull(brainAttachment))(
    'GET',
    '/conversations/:conversationId/brain',
    conversation,
  ),
  linkBrainToConversation: change(['brain-attachment'], brainAttachment)(
    'PUT',
    '/conversations/:conversationId/brain',
    (conversationId: string, body: { brainId: string }) => ({ params: { conversationId }, body }),
  ),
  /** Returns the removed attachment. */
  unlinkBrainFromConversation: change(['brain-attachment'], orNull(brainAttachment))(
    'DELETE',
    '/conversations/:conversationId/brain',
    conversation,
  ),
}
