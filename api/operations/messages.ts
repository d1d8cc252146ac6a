import { anything } from '../checks'
import { change, operation } from '../operation'
import { messageHistoryPage, sendResult } from '../recordSchemas'
import type { ExportFormat } from './conversations'

export interface AskRequest {
  workspaceId: string
  /** Null starts a new conversation. */
  conversationId: string | null
  folderId: string | null
  content: string
  /** The name of a model. For one in `automaticModels.ts`, such as `AUTO`, the API chooses. */
  askFrom: string
  trackingId: string
  /** Ids of uploaded files. */
  attachments?: string[]
  brainId?: string
  reasoning?: string
}

export interface RegenerateRequest {
  workspaceId: string
  conversationId: string
  content: string
  askFrom: string
  trackingId: string
  userMessageId: string
  attachments?: string[]
  reasoning?: string
}

export const messageOperations = {
  getMessages: operation(messageHistoryPage)(
    'GET',
    '/workspaces/:workspaceId/conversations/:conversationId/messages',
    (workspaceId: string, conversationId: string, query: { cursor?: string; limit: number }) => ({
      params: { workspaceId, conversationId },
      query: { ...query },
    }),
  ),
  createMessage: change(['message'], sendResult)(
    'POST',
    '/conversations/:conversationId/messages',
    ({ conversationId, ...body }: { conversationId: string; content: string; trackingId: string }) => ({
      params: { conversationId },
      body,
    }),
  ),
  /** A Brain that is attached with it has an event. */
  createMessageAskingAI: change(['conversation', 'message', 'usage'], sendResult)(
    'POST',
    '/messages/ask',
    (body: AskRequest) => ({ body }),
  ),
  /** Deletes the question and all that follows it, then asks the new one. */
  regenerateMessage: change(['message', 'usage'], sendResult)(
    'POST',
    '/messages/regenerate',
    (body: RegenerateRequest) => ({
      body,
    }),
  ),
  deleteMessage: change(['message'])('DELETE', '/messages/:messageId', (messageId: string) => ({
    params: { messageId },
  })),
  stopStream: change(['message'])(
    'POST',
    '/conversations/:conversationId/stop',
    (conversationId: string) => ({
      params: { conversationId },
    }),
  ),
  downloadMessageExport: operation(anything<Blob>, { responseType: 'blob' })(
    'GET',
    '/conversations/:conversationId/messages/:messageId/export',
    (conversationId: string, messageId: string, query: { format: ExportFormat }) => ({
      params: { conversationId, messageId },
      query: { ...query },
    }),
  ),
}
