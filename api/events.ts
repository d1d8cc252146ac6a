import type { StreamPart } from './content'
import type {
  Conversation,
  ConversationHistory,
  ConversationLastMessage,
  ConversationStatus,
  FavoriteModels,
  Folder,
  Message,
  Reaction,
  RecordKind,
  Workspace,
} from './records'

export interface StreamChunkEvent {
  conversationId: string
  aiMessageId: string
  part: StreamPart
}

export interface StreamEndedEvent {
  conversationId: string
  aiMessageId: string
  buffer: StreamPart[]
}

export interface StreamErrorEvent {
  conversationId: string
  aiMessageId: string
  trackingId: string
  message: string
  httpStatus: number
}

export interface ConversationStatusEvent {
  conversationId: string
  status: ConversationStatus
  parentMessageId?: string
  askedModel?: string
}

export interface ConversationMessageEvent {
  conversationId: string
  trackingId?: string
  message: Message
}

export interface ConversationActivityEvent {
  conversationId: string
  workspaceId: string
  lastMessage: ConversationLastMessage
}

export interface ConversationHistoryEvent {
  conversationId: string
  history: ConversationHistory
}

export interface FoldersUpdatedEvent {
  action: 'CREATED' | 'UPDATED' | 'DELETED'
  folder: Folder
}

interface PresenceEvent {
  conversationId: string
  userId: string
  userName: string
}

/** What the service sends. */
export interface ServiceEvents {
  handshake: Record<string, never>
  unauthorized: Record<string, never>
  error: { message: string }
  'conversation:created': { conversation: Conversation; trackingId?: string }
  'conversation:title_updated': { conversationId: string; title: string }
  'conversation:removed': { conversationId: string }
  'conversation:status_changed': ConversationStatusEvent
  'conversation:user_joined': PresenceEvent
  'conversation:user_left': PresenceEvent
  'conversation:typing': PresenceEvent
  'conversation:message': ConversationMessageEvent
  'conversation:message_reaction_added': { conversationId: string; messageId: string; reaction: Reaction }
  'conversation:messages_deleted': { conversationId: string; deletedMessageIds: string[] }
  'conversation:stream_chunk': StreamChunkEvent
  'conversation:stream_ended': StreamEndedEvent
  'conversation:stream_error': StreamErrorEvent
  'conversation:compaction_started': { conversationId: string }
  'conversation:compaction_finished': {
    conversationId: string
    outcome: string
    history?: ConversationHistory
  }
  'conversation:pin_changed': { conversationId: string; isPinned: boolean }
  'conversation:activity_updated': ConversationActivityEvent
  'conversation:parent_changed': { conversationId: string; parentId: string | null }
  'conversation:history_updated': ConversationHistoryEvent
  'workspace:updated': Workspace
  'workspace:members_updated': { workspaceId: string }
  'workspace:invited': { invitationId: string; workspaceId: string }
  'workspace:invitation_status_changed': { invitationId: string; workspaceId: string; status: string }
  'workspace:deleted': { workspaceId: string }
  'workspace:access_revoked': { workspaceId: string }
  'folders:updated': FoldersUpdatedEvent
  'user:favorite_models_updated': FavoriteModels
  'brain:created': {
    brainId: string
    workspaceId: string
    name: string
    description: string | null
    entryCount: number
    createdAt: string
  }
  'brain:deleted': { brainId: string; workspaceId: string }
  'brain:entry_created': { brainId: string; entryId: string; title: string; entryCount: number }
  'brain:entry_enriched': { brainId: string; entryId: string }
  'brain:entry_updated': { brainId: string; entryId: string; title: string }
  'brain:entry_deleted': { brainId: string; entryId: string; entryCount?: number }
  'brain:link_deleted': { brainId: string; linkId: string }
  'brain:updated': {
    brainId: string
    name: string
    description: string | null
    digest: string | null
    entryCount: number
  }
  'conversation:brain_linked': { conversationId: string; brainId: string }
  'conversation:brain_unlinked': { conversationId: string; reason: string; brainName: string }
}

type Changes<Payload> = readonly RecordKind[] | ((payload: Payload) => readonly RecordKind[])

/** The kinds of records that have changed when an event arrives. */
export const CHANGED_BY_EVENT: { [Name in keyof ServiceEvents]: Changes<ServiceEvents[Name]> } = {
  handshake: [],
  unauthorized: [],
  error: [],
  'conversation:created': ['conversation'],
  'conversation:title_updated': ['conversation'],
  'conversation:removed': ['conversation', 'message', 'brain-attachment'],
  'conversation:status_changed': ({ status }) => (status === 'IDLE' ? ['message', 'usage', 'lab'] : []),
  'conversation:user_joined': [],
  'conversation:user_left': [],
  'conversation:typing': [],
  'conversation:message': ['message'],
  'conversation:message_reaction_added': ['message'],
  'conversation:messages_deleted': ['message'],
  'conversation:stream_chunk': [],
  'conversation:stream_ended': [],
  'conversation:stream_error': [],
  'conversation:compaction_started': [],
  'conversation:compaction_finished': ['conversation'],
  'conversation:pin_changed': ['conversation'],
  'conversation:activity_updated': ['message'],
  'conversation:parent_changed': ['conversation'],
  'conversation:history_updated': ['conversation'],
  'workspace:updated': ['workspace'],
  'workspace:members_updated': ['workspace', 'member', 'profile'],
  'workspace:invited': ['invitation'],
  'workspace:invitation_status_changed': ['invitation'],
  'workspace:deleted': ['workspace', 'invitation'],
  'workspace:access_revoked': ['workspace'],
  'folders:updated': ['folder'],
  'user:favorite_models_updated': ['favorite-models'],
  'brain:created': ['brain'],
  'brain:deleted': ['brain', 'brain-entry', 'brain-attachment'],
  'brain:entry_created': ['brain-entry'],
  'brain:entry_enriched': ['brain-entry'],
  'brain:entry_updated': ['brain-entry'],
  'brain:entry_deleted': ['brain', 'brain-entry'],
  'brain:link_deleted': ['brain-entry'],
  'brain:updated': ['brain'],
  'conversation:brain_linked': ['brain-attachment'],
  'conversation:brain_unlinked': ['brain-attachment'],
}

/** What the client sends. */
export interface ClientEvents {
  'conversation:join': { conversationId: string }
  'conversation:typing': { conversationId: string }
}

/** Event types for Socket.IO. */
export type Listeners<Events> = { [Name in keyof Events]: (payload: Events[Name]) => void }
