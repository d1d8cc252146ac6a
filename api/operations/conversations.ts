import { operation } from '../operation'
import type { Conversation, ConversationListPage, ConversationShare } from '../records'

export type ExportFormat = 'markdown' | 'pdf' | 'html' | 'json' | 'csv'

interface Page {
  page: number
  limit: number
}

const one = (conversationId: string) => ({ params: { conversationId } })

export const conversationOperations = {
  getConversationsForSidebar: operation<ConversationListPage>()(
    'GET',
    '/workspaces/:workspaceId/conversations',
    (workspaceId: string, query: Page) => ({ params: { workspaceId }, query: { ...query } }),
  ),
  getConversationsInFolder: operation<ConversationListPage>()(
    'GET',
    '/folders/:folderId/conversations',
    (folderId: string, query: Page) => ({ params: { folderId }, query: { ...query } }),
  ),
  searchConversations: operation<Conversation[]>()(
    'GET',
    '/workspaces/:workspaceId/search',
    (workspaceId: string, query: { keyword: string }) => ({ params: { workspaceId }, query: { ...query } }),
  ),
  getSingleConversation: operation<Conversation>()('GET', '/conversations/:conversationId', one),
  updateConversation: operation<void>()(
    'PATCH',
    '/conversations/:conversationId',
    (conversationId: string, body: { title?: string }) => ({ params: { conversationId }, body }),
  ),
  deleteConversation: operation<void>()('DELETE', '/conversations/:conversationId', one),
  /** Pins or unpins. */
  prioritizeConversation: operation<void>()('POST', '/conversations/:conversationId/pin', one),
  branchConversation: operation<Conversation>({ isCreation: true })(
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
  exportConversation: operation<Blob>({ responseType: 'blob' })(
    'GET',
    '/conversations/:conversationId/export',
    ({ conversationId, format }: { conversationId: string; format: ExportFormat }) => ({
      params: { conversationId },
      query: { format },
    }),
  ),
  moveConversationToFolder: operation<void>()(
    'PUT',
    '/conversations/:conversationId/folder',
    ({ conversationId, folderId }: { conversationId: string; folderId: string }) => ({
      params: { conversationId },
      body: { folderId },
    }),
  ),
  removeConversationFromFolder: operation<void>()('DELETE', '/conversations/:conversationId/folder', one),
  updateConversationHistory: operation<void>()(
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
  createConversationShare: operation<{ shareId: string }>()(
    'POST',
    '/conversations/:conversationId/share',
    one,
  ),
  getConversationShare: operation<ConversationShare>()('GET', '/shares/:shareId', (shareId: string) => ({
    params: { shareId },
  })),
  forkConversationShare: operation<Conversation>({ isCreation: true })(
    'POST',
    '/shares/:shareId/fork',
    (shareId: string, body: { workspaceId: string }) => ({ params: { shareId }, body }),
  ),
}
