import {
  type Check,
  expect,
  flag,
  id,
  isNonEmptyText,
  listOf,
  number,
  oneOf,
  optional,
  orNull,
  readStrictly,
  record,
  text,
  textOrNull,
  time,
  where,
} from '@api/checks'
import type { StreamPart } from '@api/content'
import type { ServiceEvents } from '@api/events'
import { parseReaction } from '@api/reactions'
import {
  compaction,
  conversation,
  conversationStatus,
  favoriteModels,
  folder,
  lastMessage,
  message,
  workspace,
} from '@api/recordSchemas'
import type { Reaction } from '@api/records'
import { isCanonicalConversationId } from '../conversations/conversationIds'

const conversationId = expect<string>(isCanonicalConversationId)

const streamPart = expect<StreamPart>(
  (raw) => typeof raw === 'object' && raw !== null && hasSequence(raw as Partial<StreamPart>),
)

const reaction: Check<Reaction> = (raw) => expect<Reaction>((parsed) => parsed !== null)(parseReaction(raw))

/** Undefined unless it is a non-empty string. */
const textIfAny = (raw: unknown) => (isNonEmptyText(raw) ? raw : undefined)

const presence = record({ conversationId, userId: id, userName: text })
const ofWorkspace = record({ workspaceId: id })

const checks: { [Name in keyof ServiceEvents]: Check<ServiceEvents[Name]> } = {
  handshake: () => ({}),
  unauthorized: () => ({}),
  error: record({ message: id }),
  'conversation:created': where(record({ conversation, trackingId: textIfAny }), (event) =>
    isCanonicalConversationId(event.conversation.id),
  ),
  'conversation:title_updated': record({ conversationId, title: text }),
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
  'conversation:message': where(
    record({ conversationId, trackingId: textIfAny, message }),
    (event) => event.message.conversationId === event.conversationId,
  ),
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
  'user:favorite_models_updated': favoriteModels,
  'brain:created': record({
    brainId: id,
    workspaceId: id,
    name: id,
    description: textOrNull,
    entryCount: number,
    createdAt: time,
  }),
  'brain:deleted': record({ brainId: id, workspaceId: id }),
  'brain:entry_created': record({ brainId: id, entryId: id, title: text, entryCount: number }),
  'brain:entry_enriched': record({ brainId: id, entryId: id }),
  'brain:entry_updated': record({ brainId: id, entryId: id, title: text }),
  'brain:entry_deleted': record({ brainId: id, entryId: id, entryCount: optional(number) }),
  'brain:link_deleted': record({ brainId: id, linkId: id }),
  'brain:updated': record({
    brainId: id,
    name: id,
    description: textOrNull,
    digest: textOrNull,
    entryCount: number,
  }),
  'conversation:brain_linked': record({ conversationId, brainId: id }),
  'conversation:brain_unlinked': record({ conversationId, reason: text, brainName: text }),
}

/** The typed payload, or null if it is invalid. */
export function validateEvent<Name extends keyof ServiceEvents>(
  name: Name,
  payload: unknown,
): ServiceEvents[Name] | null {
  return readStrictly(checks[name], payload)
}

export const validateStreamPart = (raw: unknown) => readStrictly(streamPart, raw)

function hasSequence({ type, seq }: Partial<StreamPart>): boolean {
  return typeof type === 'string' && type.trim() !== '' && Number.isInteger(seq) && seq! >= 0
}
