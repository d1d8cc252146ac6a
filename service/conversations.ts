import { randomUUID } from 'node:crypto'
import { previewOf } from '../api/messagePreview'
import type {
  Conversation,
  ConversationHistory,
  ConversationLastMessage,
  ConversationListPage,
  Message,
} from '../api/records'
import { findMessage, messagesBefore, toMessage } from './messages'
import { afterResponse, ServiceError, type Services } from './route'
import type { Store } from './store'
import { memberIds, requireMember } from './workspaces'

export interface ConversationRow {
  id: string
  title: string
  /** Null in the laboratory. */
  workspaceId: string | null
  parentId: string
  ownerId: string
  status: Conversation['status']
  isPinned: number
  pinnedAt: string | null
  createdAt: string
  updatedAt: string
  lastMessage: string | null
  history: string | null
  brainId: string | null
}

export const toConversation = (row: ConversationRow): Conversation => ({
  id: row.id,
  title: row.title,
  workspaceId: row.workspaceId ?? '',
  parentId: row.parentId,
  status: row.status,
  isPinned: Boolean(row.isPinned),
  pinnedAt: row.pinnedAt,
  createdAt: row.createdAt,
  updatedAt: row.updatedAt,
  ...(row.lastMessage && { lastMessage: JSON.parse(row.lastMessage) as ConversationLastMessage }),
  history: row.history && JSON.parse(row.history),
})

export const findConversation = (store: Store, id: string) =>
  store.one<ConversationRow>('SELECT * FROM conversations WHERE id = ?', id)

/** Returns the conversation if the user may access it, else throws. */
export function requireConversation(store: Store, id: string, uid: string): ConversationRow {
  const row = findConversation(store, id)
  if (!row) throw new ServiceError(404, 'CONVERSATION_NOT_FOUND')
  if (row.workspaceId) requireMember(store, row.workspaceId, uid)
  else if (row.ownerId !== uid) throw new ServiceError(403, 'CONVERSATION_ACCESS_DENIED')
  return row
}

/** Also checks the workspace, so that its rules can't be bypassed by naming another one. */
export function requireConversationIn(store: Store, workspaceId: string, id: string, uid: string) {
  const row = requireConversation(store, id, uid)
  if (row.workspaceId !== workspaceId) throw new ServiceError(404, 'CONVERSATION_NOT_FOUND')
  return row
}

/** Everybody who sees the conversation in a list. */
export const audience = (store: Store, row: ConversationRow) =>
  row.workspaceId ? memberIds(store, row.workspaceId) : [row.ownerId]

export function addConversation(
  store: Store,
  given: Pick<ConversationRow, 'title' | 'workspaceId' | 'parentId' | 'ownerId'> & Partial<ConversationRow>,
): ConversationRow {
  const now = new Date().toISOString()
  const row: ConversationRow = {
    id: randomUUID(),
    status: 'IDLE',
    isPinned: 0,
    pinnedAt: null,
    createdAt: now,
    updatedAt: now,
    lastMessage: null,
    history: null,
    brainId: null,
    ...given,
  }
  store.insert('conversations', { ...row })
  return row
}

/** Pinned ones first, so that old ones are on the first page. */
export function listConversations(
  store: Store,
  parentId: string,
  query: { page?: string; limit?: string },
): ConversationListPage {
  const { limit, offset } = pageOf(query)
  const total = store.one<{ total: number }>(
    'SELECT count(*) AS total FROM conversations WHERE parentId = ?',
    parentId,
  )!.total
  const rows = store.all<ConversationRow>(
    `SELECT * FROM conversations WHERE parentId = ?
     ORDER BY isPinned DESC, updatedAt DESC, id LIMIT ? OFFSET ?`,
    parentId,
    limit,
    offset,
  )
  return { conversations: rows.map(toConversation), totalPages: Math.ceil(total / limit) }
}

/** Moves the conversation to the top of its list and sends an event. */
export function recordActivity({ store, realtime }: Services, row: ConversationRow, message: Message) {
  const lastMessage = summaryOf(message)
  store.update('conversations', row.id, {
    lastMessage: JSON.stringify(lastMessage),
    updatedAt: message.updatedAt,
  })
  if (!row.workspaceId) return
  realtime.tell(audience(store, row), 'conversation:activity_updated', {
    conversationId: row.id,
    workspaceId: row.workspaceId,
    lastMessage,
  })
}

const summaryOf = (message: Message): ConversationLastMessage => ({
  userId: message.role === 'USER' ? message.userId : null,
  content: previewOf(message.content),
  role: message.role,
  updatedAt: message.updatedAt,
})

/** Also removes deleted messages from list previews and the compaction summary. */
export function recordDeletion(store: Store, row: ConversationRow, firstDeleted: number) {
  const [last] = messagesBefore(store, row.id, Number.MAX_SAFE_INTEGER, 1)
  const history: ConversationHistory | null = row.history && JSON.parse(row.history)
  const until = history && findMessage(store, history.untilMessageId)
  store.update('conversations', row.id, {
    lastMessage: last ? JSON.stringify(summaryOf(toMessage(last))) : null,
    history: until && until.position < firstDeleted ? row.history : null,
  })
}

/** The first words of the question, without what steers the samples. */
export function titleFrom(question: string) {
  const text = question.replace(/demo:\w+/g, '').trim() || question
  const line = text.split('\n')[0]!.trim()
  return line.length <= 60 ? line : `${line.slice(0, 60).replace(/\s+\S*$/, '')}…`
}

export function renameConversation({ store, realtime }: Services, row: ConversationRow, title: string) {
  store.update('conversations', row.id, { title })
  realtime.tell(audience(store, row), 'conversation:title_updated', { conversationId: row.id, title })
}

export function pageOf({ page, limit }: { page?: string; limit?: string }, defaultLimit = 30) {
  const size = Math.min(Math.max(Math.trunc(Number(limit)) || defaultLimit, 1), 100)
  const number = Math.min(Math.max(Math.trunc(Number(page)) || 1, 1), 1_000_000)
  return { limit: size, page: number, offset: (number - 1) * size }
}

/** A running answer stops when its message is deleted. */
export function removeConversation(services: Services, row: ConversationRow) {
  const { store, realtime, answers } = services
  const people = audience(store, row)
  store.run('DELETE FROM conversations WHERE id = ?', row.id)
  store.afterCommit(() => answers.get(row.id)?.stop())
  afterResponse(store, () => realtime.tell(people, 'conversation:removed', { conversationId: row.id }))
}
