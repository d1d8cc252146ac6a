import type { ContentPart, StreamPart } from '@api/content'
import type { ServiceEvents } from '@api/events'
import type {
  AssistantMessage,
  Conversation,
  ConversationHistory,
  ConversationLastMessage,
  Folder,
  Message,
  Reaction,
  UserMessage,
  Workspace,
  WorkspaceMember,
} from '@api/records'
import { parseReaction } from '../messages/reactions'
import {
  anyText,
  anything,
  type Check,
  conversationId,
  expect,
  flag,
  id,
  listOf,
  number,
  object,
  oneOf,
  openRecord,
  optional,
  orNull,
  record,
  textIfAny,
  time,
  validator,
} from './checks'

const conversationStatus = oneOf('IDLE', 'BUSY', 'STREAMING')

const streamPart = expect<StreamPart>(
  (raw) => typeof raw === 'object' && raw !== null && hasSequence(raw as Partial<StreamPart>),
)

const compaction: Check<ConversationHistory> = record({ id, summary: id, until: time, untilMessageId: id })

const conversation = openRecord<Conversation>({
  id: conversationId,
  title: anyText,
  parentId: id,
  status: conversationStatus,
  isPinned: flag,
  createdAt: time,
  updatedAt: time,
})

const message: Check<Message> = (raw) => (object(raw).role === 'USER' ? question(raw) : answer(raw))

const messageFields = {
  id,
  conversationId,
  status: oneOf('PENDING', 'COMPLETED', 'CANCELLED', 'FAILED'),
  content: anyText,
  contentParts: listOf(object) as Check<unknown> as Check<ContentPart[]>,
  createdAt: time,
  updatedAt: time,
  tokenCount: (raw: unknown) =>
    typeof raw === 'number' ? String(number(raw)) : raw === null ? null : anyText(raw),
}

const question = openRecord<UserMessage>({
  ...messageFields,
  userId: id,
  userName: orNull(anyText),
  askFrom: orNull(anyText),
})

const answer = openRecord<AssistantMessage>({
  ...messageFields,
  role: oneOf('ASSISTANT'),
  modelName: id,
  replyTo: orNull(anyText),
  activeStreamBuffer: optional(listOf<StreamPart>(anything)),
})

const reaction: Check<Reaction> = (raw) => expect<Reaction>((parsed) => parsed !== null)(parseReaction(raw))

const member: Check<WorkspaceMember> = record({
  id,
  userId: id,
  name: anyText,
  role: oneOf('ADMIN', 'MEMBER'),
})

const workspace: Check<Workspace> = record({
  id,
  name: id,
  ownerId: id,
  enabled: flag,
  creditUsage: oneOf('OWNER_CREDIT', 'INDIVIDUAL_CREDIT'),
  whiteList: listOf(id),
  members: listOf(member),
  createdAt: time,
  updatedAt: time,
})

const folder: Check<Folder> = record({
  id,
  workspaceId: id,
  name: id,
  iconName: id,
  iconColor: id,
  createdAt: time,
  updatedAt: time,
})

const lastMessage: Check<ConversationLastMessage> = record({
  userId: orNull(id),
  content: anyText,
  role: oneOf('USER', 'ASSISTANT'),
  updatedAt: time,
})

const presence = record({ conversationId, userId: id, userName: anyText })
const ofWorkspace = record({ workspaceId: id })

const checks: { [Name in keyof ServiceEvents]: Check<ServiceEvents[Name]> } = {
  handshake: () => ({}),
  unauthorized: () => ({}),
  error: record({ message: id }),
  'conversation:created': record({ conversation, trackingId: textIfAny }),
  'conversation:title_updated': record({ conversationId, title: anyText }),
  'conversation:removed': record({ conversationId }),
  'conversation:status_changed': record({
    conversationId,
    status: conversationStatus,
    parentMessageId: textIfAny,
    askedModel: textIfAny,
  }),
  'conversation:user_joined': presence,
  'conversation:user_left': presence,
  'conversation:typing': presence,
  'conversation:message': (raw) => {
    const event = record({ conversationId, trackingId: textIfAny, message })(raw)
    return expect<typeof event>(() => event.message.conversationId === event.conversationId)(event)
  },
  'conversation:message_reaction_added': record({ conversationId, messageId: id, reaction }),
  'conversation:messages_deleted': record({ conversationId, deletedMessageIds: listOf(id) }),
  'conversation:stream_chunk': record({ conversationId, aiMessageId: id, part: streamPart }),
  'conversation:stream_ended': record({ conversationId, aiMessageId: id, buffer: listOf(streamPart) }),
  'conversation:stream_error': record({
    conversationId,
    aiMessageId: id,
    trackingId: id,
    message: id,
    httpStatus: number,
  }),
  'conversation:compaction_started': record({ conversationId }),
  'conversation:compaction_finished': record({ conversationId, outcome: id, history: optional(compaction) }),
  'conversation:pin_changed': record({ conversationId, isPinned: flag }),
  'conversation:activity_updated': record({ conversationId, workspaceId: id, lastMessage }),
  'conversation:parent_changed': record({ conversationId, parentId: orNull(id) }),
  'conversation:history_updated': record({ conversationId, history: compaction }),
  'workspace:updated': workspace,
  'workspace:members_updated': ofWorkspace,
  'workspace:invited': record({ invitationId: id, workspaceId: id }),
  'workspace:invitation_status_changed': record({ invitationId: id, workspaceId: id, status: id }),
  'workspace:deleted': ofWorkspace,
  'workspace:access_revoked': ofWorkspace,
  'folders:updated': record({ action: oneOf('CREATED', 'UPDATED', 'DELETED'), folder }),
  'user:favorite_models_updated': record({ models: listOf(record({ modelName: id, index: number })) }),
  'brain:created': record({
    brainId: id,
    workspaceId: id,
    name: id,
    description: orNull(anyText),
    entryCount: number,
    createdAt: time,
  }),
  'brain:deleted': record({ brainId: id, workspaceId: id }),
  'brain:entry_created': record({ brainId: id, entryId: id, title: anyText, entryCount: number }),
  'brain:entry_enriched': record({ brainId: id, entryId: id }),
  'brain:entry_updated': record({ brainId: id, entryId: id, title: anyText }),
  'brain:entry_deleted': record({ brainId: id, entryId: id, entryCount: optional(number) }),
  'brain:link_deleted': record({ brainId: id, linkId: id }),
  'brain:updated': record({
    brainId: id,
    name: id,
    description: orNull(anyText),
    digest: orNull(anyText),
    entryCount: number,
  }),
  'conversation:brain_linked': record({ conversationId, brainId: id }),
  'conversation:brain_unlinked': record({ conversationId, reason: anyText, brainName: anyText }),
}

/** The typed payload, or null if it is invalid. */
export function validateEvent<Name extends keyof ServiceEvents>(
  name: Name,
  payload: unknown,
): ServiceEvents[Name] | null {
  return validator(checks[name])(payload)
}

export const validateStreamPart = validator(streamPart)

function hasSequence({ type, seq }: Partial<StreamPart>): boolean {
  return typeof type === 'string' && type.trim() !== '' && Number.isInteger(seq) && seq! >= 0
}
