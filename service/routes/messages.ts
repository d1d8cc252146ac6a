import { operations } from '../../api/operations'
import type { SendResult, UserMessage } from '../../api/records'
import { beginAnswer, withRunningText } from '../answers/runAnswer'
import { chooseScript, isMarked, loseQuestion } from '../answers/scripts'
import { findBrain, linkBrain, requireLinkableBrain } from '../brains'
import { checkContent } from '../checkInput'
import {
  addConversation,
  audience,
  type ConversationRow,
  findConversation,
  recordDeletion,
  renameConversation,
  requireConversation,
  requireConversationIn,
  titleFrom,
  toConversation,
} from '../conversations'
import { exportMessages } from '../exports/exportMessages'
import { attach } from '../files'
import { findFolder } from '../folders'
import { isPersian } from '../isPersian'
import { localeOf } from '../locales'
import { findMessage, messagesBefore, toMessage } from '../messages'
import { modelTitle, requireModel } from '../models'
import { forOutsiders } from '../outsideView'
import { postMessage } from '../postMessage'
import { route, ServiceError, type Services, type ServiceUser } from '../route'
import { payerOf, recordUsage } from '../usage'
import { requireActiveMember } from '../workspaces'

const NEW_TITLE = 'New conversation'

export const routes = [
  route(operations.getMessages, ({ store, answers, user, params, query }) => {
    const conversation = requireConversationIn(store, params.workspaceId, params.conversationId, user.uid)
    const limit = Math.min(Math.max(Number(query.limit) || 30, 1), 100)
    const before = Math.min(
      Math.trunc(Number(query.cursor)) || Number.MAX_SAFE_INTEGER,
      Number.MAX_SAFE_INTEGER,
    )
    const rows = messagesBefore(store, conversation.id, before, limit + 1)
    const page = rows.slice(-limit)
    return {
      messages: withRunningText(answers, conversation.id, page.map(toMessage)),
      nextCursor: rows.length > limit ? String(page[0]!.position) : null,
    }
  }),

  route(operations.createMessage, ({ user, params, body, ...services }) => {
    const { store } = services
    const content = checkContent(body.content)
    const conversation = requireConversation(store, params.conversationId, user.uid)
    if (conversation.workspaceId) requireActiveMember(store, conversation.workspaceId, user.uid)
    const { trackingId } = body
    const userMessage = postMessage(services, conversation, user, { content, askFrom: null, trackingId })
    return {
      trackingId,
      conversation: toConversation(findConversation(store, conversation.id)!),
      userMessage,
      assistantMessage: null,
    }
  }),

  route(operations.createMessageAskingAI, ({ user, body, ...services }) => {
    const { store, realtime } = services
    const content = checkContent(body.content)
    const workspace = requireActiveMember(store, body.workspaceId, user.uid)
    requireModel(workspace, body.askFrom)
    const contentParts = attach(services, user.uid, body.attachments)
    if (isMarked(content, 'reject')) throw new ServiceError(422, 'QUESTION_REJECTED')
    if (isMarked(content, 'lost')) return loseQuestion(services)

    let conversation: ConversationRow
    if (body.conversationId) {
      conversation = requireConversationIn(store, workspace.id, body.conversationId, user.uid)
      if (services.answers.has(conversation.id)) throw new ServiceError(409, 'CONVERSATION_IS_BUSY')
    } else {
      if (body.folderId && findFolder(store, body.folderId).workspaceId !== workspace.id) {
        throw new ServiceError(404, 'FOLDER_NOT_FOUND')
      }
      if (body.brainId) requireLinkableBrain(store, body.brainId, workspace.id, user.uid)
      conversation = addConversation(store, {
        title: NEW_TITLE,
        workspaceId: workspace.id,
        parentId: body.folderId ?? workspace.id,
        ownerId: user.uid,
      })
      const created = { conversation: toConversation(conversation), trackingId: body.trackingId }
      realtime.tell(audience(store, conversation), 'conversation:created', created)
    }
    if (body.brainId && body.brainId !== conversation.brainId) {
      linkBrain(services, conversation, body.brainId, user.uid)
    }
    return ask(services, user, findConversation(store, conversation.id)!, { ...body, content, contentParts })
  }),

  route(operations.regenerateMessage, async ({ user, body, ...services }) => {
    const { store, realtime, answers } = services
    const content = checkContent(body.content)
    const workspace = requireActiveMember(store, body.workspaceId, user.uid)
    requireModel(workspace, body.askFrom)
    const conversation = requireConversationIn(store, workspace.id, body.conversationId, user.uid)
    const findReplaced = () => {
      const message = findMessage(store, body.userMessageId)
      if (message?.conversationId === conversation.id && message.userId === user.uid) return message
      throw new ServiceError(404, 'MESSAGE_NOT_FOUND')
    }
    const held = toMessage(findReplaced()).contentParts
    const contentParts = attach(services, user.uid, body.attachments, held)
    if (isMarked(content, 'reject')) throw new ServiceError(422, 'QUESTION_REJECTED')
    await answers.get(conversation.id)?.stop()

    // Looked up again, since another window may have replaced it meanwhile.
    const replaced = findReplaced()
    return store.transaction(() => {
      const deletedMessageIds = store
        .all<{ id: string }>(
          'DELETE FROM messages WHERE conversationId = ? AND position >= ? RETURNING id',
          conversation.id,
          replaced.position,
        )
        .map(({ id }) => id)
      recordDeletion(store, conversation, replaced.position)
      const payload = { conversationId: conversation.id, deletedMessageIds }
      realtime.tell(audience(store, conversation), 'conversation:messages_deleted', payload)
      return ask(services, user, findConversation(store, conversation.id)!, {
        ...body,
        content,
        contentParts,
      })
    })
  }),

  route(operations.deleteMessage, ({ store, realtime, user, params }) => {
    const message = findMessage(store, params.messageId)
    if (!message) throw new ServiceError(404, 'MESSAGE_NOT_FOUND')
    const conversation = requireConversation(store, message.conversationId, user.uid)
    if (message.userId !== user.uid) throw new ServiceError(403, 'ONLY_THE_AUTHOR_MAY_DO_THIS')
    store.run('DELETE FROM messages WHERE id = ?', message.id)
    recordDeletion(store, conversation, message.position)
    const payload = { conversationId: conversation.id, deletedMessageIds: [message.id] }
    realtime.tell(audience(store, conversation), 'conversation:messages_deleted', payload)
  }),
  route(operations.stopStream, async ({ store, answers, user, params }) => {
    await answers.get(requireConversation(store, params.conversationId, user.uid).id)?.stop()
  }),
  route(operations.downloadMessageExport, ({ store, user, params, query, request }) => {
    const { id, title } = requireConversation(store, params.conversationId, user.uid)
    const message = findMessage(store, params.messageId)
    if (message?.conversationId !== id) throw new ServiceError(404, 'MESSAGE_NOT_FOUND')
    return exportMessages(query.format, title, forOutsiders([toMessage(message)]), localeOf(request))
  }),
]

interface Asked {
  trackingId: string
  askFrom: string
  reasoning?: string
  content: string
  contentParts: UserMessage['contentParts']
}

/** Stores the question and starts its answer. */
function ask(
  services: Services,
  user: ServiceUser,
  conversation: ConversationRow,
  { trackingId, askFrom, reasoning, content, contentParts }: Asked,
): SendResult {
  const { store } = services
  const written = { content, contentParts, askFrom, trackingId }
  const userMessage = postMessage(services, conversation, user, written)
  const script = chooseScript({
    services,
    conversation,
    question: userMessage,
    asker: user,
    modelName: modelTitle(askFrom, isPersian(content) ? 'fa' : 'en'),
    effort: reasoning,
    brain: conversation.brainId ? findBrain(store, conversation.brainId) : undefined,
  })
  const asked = { conversation, question: userMessage, modelName: askFrom, asker: user, trackingId, script }
  const assistantMessage = beginAnswer(services, asked)
  recordUsage(store, payerOf(store, conversation.workspaceId!, user.uid), askFrom, content.length)
  if (conversation.title === NEW_TITLE) renameConversation(services, conversation, titleFrom(content))
  const current = toConversation(findConversation(store, conversation.id)!)
  return { trackingId, conversation: current, userMessage, assistantMessage }
}
