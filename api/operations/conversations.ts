import { anything, id, listOf, record } from '../checks'
import { change, operation } from '../operation'
import { conversation, conversationPage, conversationShare } from '../recordSchemas'

export type ExportFormat = 'markdown' | 'pdf' | 'html' | 'json' | 'csv'

interface Page {
  page: number
  limit: number
}

const one = (conversationId: string) => ({ params: { conversationId } })

/** A search returns at most these, the newest. */
export const MOST_FOUND_CONVERSATIONS = 50

export const conversationOperations = {
  getConversationsForSidebar: operation(conversationPage)(
    'GET',
    '/workspaces/:workspaceId/conversations',
    (workspaceId: string, query: Page) => ({ params: { workspaceId }, query: { ...query } }),
  ),
  getConversationsInFolder: operation(conversationPage)(
    'GET',
    '/folders/:folderId/conversations',
    (folderId: string, query: Page) => ({ params: { folderId }, query: { ...query } }),
  ),
  /**
   * Finds each word of the keyword, wherever it stands in a title or a message. The `lastMessage` of a result may be
   * the last one that matches, cut around the match.
   */
  searchConversations: operation(listOf(conversation))(
    'GET',
    '/workspaces/:workspaceId/search',
    (workspaceId: string, query: { keyword: string }) => ({ params: { workspaceId }, query: { ...query } }),
  ),
  getSingleConversation: operation(conversation)('GET', '/conversations/:conversationId', one),
  updateConversation: change(['conversation'])(
    'PATCH',
    '/conversations/:conversationId',
    (conversationId: string, body: { title?: string }) => ({ params: { conversationId }, body }),
  ),
  deleteConversation: change(['conversation', 'message', 'brain-attachment'])(
    'DELETE',
    '/conversations/:conversationId',
    one,
  ),
  /** Pins or unpins. */
  prioritizeConversation: change(['conversation'])('POST', '/conversations/:conversationId/pin', one),
  branchConversation: change(['conversation', 'message', 'brain-attachment'], conversation, {
    isCreation: true,
  })(
    'POST',
    '/conversations/:conversationId/branch',
    ({
      conversationId,
      ...body
    }: {
      workspaceId: string
      conversationId: string
      assistantMessageId: string
    }) => ({ params: { conversationId }, body }),
  ),
  exportConversation: operation(anything<Blob>, { responseType: 'blob' })(
    'GET',
    '/conversations/:conversationId/export',
    ({ conversationId, format }: { conversationId: string; format: ExportFormat }) => ({
      params: { conversationId },
      query: { format },
    }),
  ),
  moveConversationToFolder: change(['conversation'])(
    'PUT',
    '/conversations/:conversationId/folder',
    ({ conversationId, folderId }: { conversationId: string; folderId: string }) => ({
      params: { conversationId },
      body: { folderId },
    }),
  ),
  removeConversationFromFolder: change(['conversation'])(
    'DELETE',
    '/conversations/:conversationId/folder',
    one,
  ),
  updateConversationHistory: change(['conversation'])(
    'PATCH',
    '/conversations/:conversationId/history',
    ({
      conversationId,
      data,
    }: {
      conversationId: string
      data: { expectedHistoryId: string | null; summary: string }
    }) => ({ params: { conversationId }, body: data }),
  ),
  createConversationShare: change(['share'], record({ shareId: id }))(
    'POST',
    '/conversations/:conversationId/share',
    one,
  ),
  getConversationShare: operation(conversationShare)('GET', '/shares/:shareId', (shareId: string) => ({
    params: { shareId },
  })),
  forkConversationShare: change(['conversation', 'message'], conversation, { isCreation: true })(
    'POST',
    '/shares/:shareId/fork',
    (shareId: string, body: { workspaceId: string }) => ({ params: { shareId }, body }),
  ),
}
