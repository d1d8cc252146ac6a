import {
  type Check,
  expect,
  flag,
  id,
  isNonEmptyText,
  listOf,
  number,
  object,
  oneOf,
  optional,
  orNull,
  record,
  text,
  textOrNull,
  time,
  where,
} from './checks'
import type { StreamPart } from './content'
import { parseReaction } from './reactions'
import {
  compaction,
  conversation,
  conversationStatus,
  favoriteModels,
  folder,
  lastMessage,
  message,
  workspace,
} from './recordSchemas'
import type { Reaction, RecordKind } from './records'

interface ServiceEvent<Payload> {
  /** The kinds of records that have changed when it arrives. Whatever is made of them is read again. */
  changes: readonly RecordKind[] | ((payload: Payload) => readonly RecordKind[])
  payload: Check<Payload>
}

const event = <Payload>(
  changes: ServiceEvent<Payload>['changes'],
  payload: Check<Payload>,
): ServiceEvent<Payload> => ({ changes, payload })

export const streamPart = where(
  object as Check<StreamPart>,
  ({ type, seq }) => isNonEmptyText(type) && Number.isInteger(seq) && seq >= 0,
)

const reaction: Check<Reaction> = (raw) => expect<Reaction>((parsed) => parsed !== null)(parseReaction(raw))

/** Undefined unless it is a non-empty string. */
const textIfAny = (raw: unknown) => (isNonEmptyText(raw) ? raw : undefined)

const nothing: Check<Record<string, never>> = () => ({})
const ofConversation = record({ conversationId: id })
const ofWorkspace = record({ workspaceId: id })
const presence = record({ conversationId: id, userId: id, userName: text })
const statusChange = record({
  conversationId: id,
  status: conversationStatus,
  parentMessageId: textIfAny,
  askedModel: textIfAny,
})

/** What the service sends: the kinds of records that an event changes, and its payload. */
export const serviceEvents = {
  handshake: event([], nothing),
  unauthorized: event([], nothing),
  error: event([], record({ message: id })),
  'conversation:created': event(['conversation'], record({ conversation, trackingId: textIfAny })),
  'conversation:title_updated': event(['conversation'], record({ conversationId: id, title: text })),
  'conversation:removed': event(['conversation', 'message', 'brain-attachment'], ofConversation),
  'conversation:status_changed': event(
    ({ status }) => (status === 'IDLE' ? ['message', 'usage', 'lab'] : []),
    statusChange,
  ),
  'conversation:user_joined': event([], presence),
  'conversation:user_left': event([], presence),
  'conversation:typing': event([], presence),
  'conversation:message': event(
    ['message'],
    where(
      record({ conversationId: id, trackingId: textIfAny, message }),
      (payload) => payload.message.conversationId === payload.conversationId,
    ),
  ),
  'conversation:message_reaction_added': event(
    ['message'],
    record({ conversationId: id, messageId: id, reaction }),
  ),
  'conversation:messages_deleted': event(
    ['message'],
    record({ conversationId: id, deletedMessageIds: listOf(id) }),
  ),
  'conversation:stream_chunk': event([], record({ conversationId: id, aiMessageId: id, part: streamPart })),
  'conversation:stream_ended': event(
    [],
    record({ conversationId: id, aiMessageId: id, buffer: listOf(streamPart) }),
  ),
  'conversation:stream_error': event(
    [],
    record({ conversationId: id, aiMessageId: id, trackingId: id, message: id, httpStatus: number }),
  ),
  'conversation:compaction_started': event([], ofConversation),
  'conversation:compaction_finished': event(
    ['conversation'],
    record({ conversationId: id, outcome: id, history: optional(compaction) }),
  ),
  'conversation:pin_changed': event(['conversation'], record({ conversationId: id, isPinned: flag })),
  'conversation:activity_updated': event(
    ['message'],
    record({ conversationId: id, workspaceId: id, lastMessage }),
  ),
  'conversation:parent_changed': event(
    ['conversation'],
    record({ conversationId: id, parentId: orNull(id) }),
  ),
  'conversation:history_updated': event(
    ['conversation'],
    record({ conversationId: id, history: compaction }),
  ),
  'workspace:updated': event(['workspace'], workspace),
  'workspace:members_updated': event(['workspace', 'member', 'profile'], ofWorkspace),
  'workspace:invited': event(['invitation'], record({ invitationId: id, workspaceId: id })),
  'workspace:invitation_status_changed': event(
    ['invitation'],
    record({ invitationId: id, workspaceId: id, status: id }),
  ),
  'workspace:deleted': event(['workspace', 'invitation'], ofWorkspace),
  'workspace:access_revoked': event(['workspace'], ofWorkspace),
  'folders:updated': event(['folder'], record({ action: oneOf('CREATED', 'UPDATED', 'DELETED'), folder })),
  'user:favorite_models_updated': event(['favorite-models'], favoriteModels),
  'brain:created': event(
    ['brain'],
    record({
      brainId: id,
      workspaceId: id,
      name: id,
      description: textOrNull,
      entryCount: number,
      createdAt: time,
    }),
  ),
  'brain:deleted': event(
    ['brain', 'brain-entry', 'brain-attachment'],
    record({ brainId: id, workspaceId: id }),
  ),
  'brain:entry_created': event(
    ['brain-entry'],
    record({ brainId: id, entryId: id, title: text, entryCount: number }),
  ),
  'brain:entry_enriched': event(['brain-entry'], record({ brainId: id, entryId: id })),
  'brain:entry_updated': event(['brain-entry'], record({ brainId: id, entryId: id, title: text })),
  'brain:entry_deleted': event(
    ['brain', 'brain-entry'],
    record({ brainId: id, entryId: id, entryCount: optional(number) }),
  ),
  'brain:link_deleted': event(['brain-entry'], record({ brainId: id, linkId: id })),
  'brain:updated': event(
    ['brain'],
    record({ brainId: id, name: id, description: textOrNull, digest: textOrNull, entryCount: number }),
  ),
  'conversation:brain_linked': event(['brain-attachment'], record({ conversationId: id, brainId: id })),
  'conversation:brain_unlinked': event(
    ['brain-attachment'],
    record({ conversationId: id, reason: text, brainName: text }),
  ),
}

type PayloadOf<Event> = Event extends ServiceEvent<infer Payload> ? MayOmit<Payload> : never
/** Fields that may be undefined may also be missing. */
type MayOmit<Fields> = Partial<Fields> & {
  [Name in keyof Fields as undefined extends Fields[Name] ? never : Name]: Fields[Name]
}

/** The payloads by name. */
export type ServiceEvents = {
  [Name in keyof typeof serviceEvents]: PayloadOf<(typeof serviceEvents)[Name]>
}

export type ConversationStatusEvent = ServiceEvents['conversation:status_changed']
export type StreamChunkEvent = ServiceEvents['conversation:stream_chunk']
export type StreamEndedEvent = ServiceEvents['conversation:stream_ended']
export type StreamErrorEvent = ServiceEvents['conversation:stream_error']
export type FoldersUpdatedEvent = ServiceEvents['folders:updated']

/** What the client sends. */
export interface ClientEvents {
  'conversation:join': { conversationId: string }
  'conversation:typing': { conversationId: string }
}

/** Event types for Socket.IO. */
export type Listeners<Events> = { [Name in keyof Events]: (payload: Events[Name]) => void }
