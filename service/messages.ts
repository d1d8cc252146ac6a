import { randomUUID } from 'node:crypto'
import type { ContentPart } from '../api/content'
import type { Message, Reaction } from '../api/records'
import type { Store } from './store'

export interface MessageRow {
  position: number
  id: string
  conversationId: string
  role: Message['role']
  status: Message['status']
  content: string
  contentParts: string
  tokenCount: string | null
  reactions: string
  createdAt: string
  updatedAt: string
  userId: string | null
  userName: string | null
  askFrom: string | null
  modelName: string | null
  replyTo: string | null
}

const COLUMNS = `messages.*, "user".name AS userName FROM messages LEFT JOIN "user" ON "user".uid = messages.userId`

export function toMessage(row: MessageRow): Message {
  const { position, role, userId, userName, askFrom, modelName, replyTo, ...columns } = row
  const shared = {
    ...columns,
    contentParts: JSON.parse(row.contentParts),
    reactions: JSON.parse(row.reactions),
  }
  if (role === 'USER') return { ...shared, role, userId: userId!, userName, askFrom }
  return { ...shared, role, modelName: modelName!, replyTo }
}

export const findMessage = (store: Store, id: string) =>
  store.one<MessageRow>(`SELECT ${COLUMNS} WHERE messages.id = ?`, id)

/** Oldest first; the newest `limit` of those before a position. */
export function messagesBefore(store: Store, conversationId: string, before: number, limit: number) {
  return store
    .all<MessageRow>(
      `SELECT ${COLUMNS} WHERE conversationId = ? AND position < ? ORDER BY position DESC LIMIT ?`,
      conversationId,
      before,
      limit,
    )
    .reverse()
}

export const allMessages = (store: Store, conversationId: string) =>
  messagesBefore(store, conversationId, Number.MAX_SAFE_INTEGER, -1).map(toMessage)

type NewMessage<Role extends Message['role']> = Pick<MessageRow, 'conversationId' | 'content'> &
  Partial<Omit<MessageRow, 'position' | 'userName' | 'contentParts' | 'reactions'>> & {
    role: Role
    contentParts?: ContentPart[]
    reactions?: Reaction[]
  }

export function addMessage<Role extends Message['role']>(
  store: Store,
  { contentParts = [], reactions = [], ...given }: NewMessage<Role>,
) {
  const createdAt = given.createdAt ?? new Date().toISOString()
  const row = { id: randomUUID(), status: 'COMPLETED', createdAt, updatedAt: createdAt, ...given }
  const lists = { contentParts: JSON.stringify(contentParts), reactions: JSON.stringify(reactions) }
  store.insert('messages', { ...row, ...lists })
  return toMessage(findMessage(store, row.id)!) as Extract<Message, { role: Role }>
}
