import { randomUUID } from 'node:crypto'
import { previewOf } from '../../api/messagePreview'
import { operations } from '../../api/operations'
import { MOST_FOUND_CONVERSATIONS } from '../../api/operations/conversations'
import type {
  ConversationHistory,
  ConversationLastMessage,
  ConversationShare,
  Message,
} from '../../api/records'
import { foldSearchText } from '../../app/foundation/search/foldSearchText'
import { buildSearchExcerpt } from '../../app/foundation/search/searchExcerpt'
import { createTextSearch } from '../../app/foundation/search/searchPattern'
import { linkBrain } from '../brains'
import { checkName } from '../checkInput'
import {
  addConversation,
  audience,
  type ConversationRow,
  findConversation,
  listConversations,
  removeConversation,
  renameConversation,
  requireConversation,
  requireConversationIn,
  toConversation,
} from '../conversations'
import { exportMessages } from '../exports/exportMessages'
import { findFolder } from '../folders'
import { localeOf } from '../locales'
import { addMessage, allMessages } from '../messages'
import { forOutsiders } from '../outsideView'
import { route, ServiceError, type Services } from '../route'
import type { Store } from '../store'
import { requireActiveMember, requireManager, requireMember, requireOwner } from '../workspaces'

interface ShareRow {
  title: string
  messages: string
}

export const routes = [
  route(operations.getConversationsForSidebar, ({ store, user, params: { workspaceId }, query }) => {
    requireMember(store, workspaceId, user.uid)
    return listConversations(store, workspaceId, query)
  }),
  route(operations.getConversationsInFolder, ({ store, user, params: { folderId }, query }) => {
    requireMember(store, findFolder(store, folderId).workspaceId, user.uid)
    return listConversations(store, folderId, query)
  }),
  route(operations.searchConversations, ({ store, user, params: { workspaceId }, query }) => {
    requireMember(store, workspaceId, user.uid)
    if (!query.keyword?.trim()) return []
    const words = foldSearchText(query.keyword).split(' ')
    const searches = words.map((word) => createTextSearch(word))
    const isFound = (text: string) => searches.every((isIn) => isIn(text))
    const isTogether = createTextSearch(query.keyword)
    const messages = store.all<ConversationLastMessage & { conversationId: string }>(
      `SELECT conversationId, content, role, userId, updatedAt FROM messages WHERE conversationId IN
         (SELECT id FROM conversations WHERE workspaceId = ?) ORDER BY position`,
      workspaceId,
    )
    const found = new Map(
      messages
        .filter(({ content }) => isFound(content))
        .map(({ conversationId, ...message }) => [conversationId, message]),
    )
    return store
      .all<ConversationRow>(
        'SELECT * FROM conversations WHERE workspaceId = ? ORDER BY updatedAt DESC',
        workspaceId,
      )
      .map((row) => ({ row, rank: Number(isFound(row.title)) + Number(isTogether(row.title)) }))
      .filter(({ row, rank }) => rank > 0 || found.has(row.id))
      .sort((one, other) => other.rank - one.rank)
      .slice(0, MOST_FOUND_CONVERSATIONS)
      .map(({ row }) => {
        const message = found.get(row.id)
        if (!message) return toConversation(row)
        const line = message.content.split('\n').find((text) => isFound(text)) ?? message.content
        const { segments, leadingEllipsis } = buildSearchExcerpt(line, query.keyword!, 160)
        const excerpt = previewOf(segments.map(({ text }) => text).join(''))
        const content = leadingEllipsis ? `…${excerpt}` : excerpt
        // The last message that matches, so that the result shows why it was found.
        return { ...toConversation(row), lastMessage: { ...message, content } }
      })
  }),
  route(operations.getSingleConversation, ({ store, user, params }) =>
    toConversation(requireConversation(store, params.conversationId, user.uid)),
  ),

  route(operations.updateConversation, ({ user, params, body, ...services }) => {
    const conversation = requireConversation(services.store, params.conversationId, user.uid)
    if (body.title !== undefined)
      renameConversation(services, conversation, checkName(body.title, 300, 'TEXT_TOO_LONG'))
  }),
  route(operations.deleteConversation, ({ user, params, ...services }) =>
    removeConversation(services, requireManaged(services.store, params.conversationId, user.uid)),
  ),
  route(operations.prioritizeConversation, ({ store, realtime, user, params }) => {
    const conversation = requireManaged(store, params.conversationId, user.uid)
    const isPinned = !conversation.isPinned
    const pinnedAt = isPinned ? new Date().toISOString() : null
    store.update('conversations', conversation.id, { isPinned: Number(isPinned), pinnedAt })
    const payload = { conversationId: conversation.id, isPinned }
    realtime.tell(audience(store, conversation), 'conversation:pin_changed', payload)
  }),
  route(operations.moveConversationToFolder, ({ user, params, body, ...services }) => {
    const conversation = requireConversation(services.store, params.conversationId, user.uid)
    const folder = findFolder(services.store, body.folderId)
    if (folder.workspaceId !== conversation.workspaceId) throw new ServiceError(404, 'FOLDER_NOT_FOUND')
    moveConversation(services, conversation, folder.id)
  }),
  route(operations.removeConversationFromFolder, ({ user, params, ...services }) => {
    const conversation = requireConversation(services.store, params.conversationId, user.uid)
    if (conversation.workspaceId) moveConversation(services, conversation, null)
  }),

  route(operations.branchConversation, ({ user, params, body, ...services }) => {
    const { store } = services
    const workspace = requireActiveMember(store, body.workspaceId, user.uid)
    const original = requireConversationIn(store, workspace.id, params.conversationId, user.uid)
    const messages = allMessages(store, original.id)
    const end = messages.findIndex((message) => message.id === body.assistantMessageId)
    if (end < 0) throw new ServiceError(404, 'MESSAGE_NOT_FOUND')
    const copied = messages.slice(0, end + 1)
    const copy = copyConversation(services, user.uid, workspace.id, original.title, copied, original.history)
    if (original.brainId) linkBrain(services, findConversation(store, copy.id)!, original.brainId, user.uid)
    return copy
  }),
  route(operations.updateConversationHistory, ({ store, realtime, user, params, body }) => {
    const conversation = requireConversation(store, params.conversationId, user.uid)
    const current: ConversationHistory | null = conversation.history && JSON.parse(conversation.history)
    if (current?.id !== body.expectedHistoryId) throw new ServiceError(409, 'HISTORY_HAS_CHANGED')
    const history = {
      ...current,
      id: randomUUID(),
      summary: checkName(body.summary, 20_000, 'SUMMARY_INVALID'),
    }
    store.update('conversations', conversation.id, { history: JSON.stringify(history) })
    const payload = { conversationId: conversation.id, history }
    realtime.tell(audience(store, conversation), 'conversation:history_updated', payload)
  }),
  route(operations.exportConversation, ({ store, user, params, query, request }) => {
    const { id, title } = requireConversation(store, params.conversationId, user.uid)
    return exportMessages(query.format, title, forOutsiders(allMessages(store, id)), localeOf(request))
  }),

  route(operations.createConversationShare, ({ store, user, params }) => {
    const conversation = requireConversation(store, params.conversationId, user.uid)
    if (!conversation.workspaceId) throw new ServiceError(422, 'CONVERSATION_CANNOT_BE_SHARED')
    requireOwner(store, conversation.workspaceId, user.uid)
    const id = randomUUID()
    const shown = forOutsiders(allMessages(store, conversation.id))
    const messages: ConversationShare['messages'] = shown.map((message) => ({
      role: message.role,
      content: message.content,
      contentParts: message.contentParts,
      createdAt: message.createdAt,
      modelName: message.role === 'USER' ? message.askFrom : message.modelName,
    }))
    store.insert('shares', {
      id,
      conversationId: conversation.id,
      ownerId: user.uid,
      title: conversation.title,
      messages: JSON.stringify(messages),
      createdAt: new Date().toISOString(),
    })
    return { shareId: id }
  }),
  route(operations.getConversationShare, ({ store, params }) => readShare(store, params.shareId), {
    open: true,
  }),
  route(operations.forkConversationShare, ({ user, params, body, ...services }) => {
    const { title, messages } = readShare(services.store, params.shareId)
    requireActiveMember(services.store, body.workspaceId, user.uid)
    const copies = messages.map((message) =>
      message.role === 'USER'
        ? { ...message, role: message.role, userId: user.uid, askFrom: message.modelName }
        : { ...message, role: message.role, modelName: message.modelName || 'AUTO' },
    )
    return copyConversation(services, user.uid, body.workspaceId, title, copies)
  }),
]

/** Requires a workspace manager, or the owner of a lab conversation. */
function requireManaged(store: Store, id: string, uid: string) {
  const conversation = requireConversation(store, id, uid)
  if (conversation.workspaceId) requireManager(store, conversation.workspaceId, uid)
  return conversation
}

function moveConversation({ store, realtime }: Services, row: ConversationRow, folderId: string | null) {
  store.update('conversations', row.id, { parentId: folderId ?? row.workspaceId })
  const payload = { conversationId: row.id, parentId: folderId }
  realtime.tell(audience(store, row), 'conversation:parent_changed', payload)
}

function readShare(store: Store, id: string): ConversationShare {
  const share = store.one<ShareRow>('SELECT title, messages FROM shares WHERE id = ?', id)
  if (!share) throw new ServiceError(404, 'SHARE_NOT_FOUND')
  // Old links were stored with everything.
  return { title: share.title, messages: forOutsiders(JSON.parse(share.messages)) }
}

type Copied = Pick<Message, 'content' | 'contentParts' | 'createdAt'> & {
  id?: string
  status?: Message['status']
} & ({ role: 'USER'; userId: string; askFrom: string | null } | { role: 'ASSISTANT'; modelName: string })

function copyConversation(
  services: Services,
  uid: string,
  workspaceId: string,
  title: string,
  messages: Copied[],
  /** Copied too if the messages include all that it covers. */
  storedHistory?: string | null,
) {
  const { store, realtime } = services
  const copy = addConversation(store, { title, workspaceId, parentId: workspaceId, ownerId: uid })
  const copyIds = new Map<string | undefined, string>()
  let question: string | null = null
  for (const original of messages) {
    const { content, contentParts, createdAt, status = 'COMPLETED' } = original
    const shared = { conversationId: copy.id, content, contentParts, createdAt, status }
    if (original.role === 'USER') {
      const { role, userId, askFrom } = original
      question = addMessage(store, { ...shared, role, userId, askFrom }).id
      copyIds.set(original.id, question)
    } else {
      const { role, modelName } = original
      copyIds.set(original.id, addMessage(store, { ...shared, role, modelName, replyTo: question }).id)
    }
  }
  const history: ConversationHistory | null = storedHistory ? JSON.parse(storedHistory) : null
  const untilMessageId = copyIds.get(history?.untilMessageId)
  if (history && untilMessageId) {
    const copied = { ...history, id: randomUUID(), untilMessageId }
    store.update('conversations', copy.id, { history: JSON.stringify(copied) })
  }
  const last = messages.at(-1)
  if (last) {
    const { role, content } = last
    const userId = last.role === 'USER' ? last.userId : null
    const lastMessage = { userId, role, content: previewOf(content), updatedAt: copy.updatedAt }
    store.update('conversations', copy.id, { lastMessage: JSON.stringify(lastMessage) })
  }
  const row = findConversation(store, copy.id)!
  const conversation = toConversation(row)
  const people = audience(store, row)
  realtime.tell(people, 'conversation:created', { conversation })
  realtime.tell(people, 'conversation:title_updated', { conversationId: copy.id, title })
  return conversation
}
