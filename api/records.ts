import type { ContentPart, StreamPart } from './content'

/** Times are ISO 8601 text. Ids are opaque non-empty text, never used again. No folder has a workspace's id. */

/** What operations and events say they change. */
export type RecordKind =
  | 'asset'
  | 'brain'
  | 'brain-attachment'
  | 'brain-entry'
  | 'conversation'
  | 'favorite-models'
  | 'folder'
  | 'instructions'
  | 'invitation'
  | 'lab'
  | 'member'
  | 'message'
  | 'profile'
  | 'share'
  | 'support-ticket'
  | 'usage'
  | 'workspace'

export type ConversationStatus = 'IDLE' | 'BUSY' | 'STREAMING'

export interface ConversationLastMessage {
  userId: string | null
  content: string
  role: 'USER' | 'ASSISTANT'
  updatedAt: string
}

/** The compaction of older messages. */
export interface ConversationHistory {
  id: string
  summary: string
  until: string
  untilMessageId: string
}

export interface Conversation {
  id: string
  title: string
  /** Empty for conversations of the laboratory, and only for them. */
  workspaceId: string
  /** The folder's id, or at the root that of the workspace or laboratory. */
  parentId: string
  status: ConversationStatus
  isPinned: boolean
  pinnedAt: string | null
  createdAt: string
  updatedAt: string
  lastMessage?: ConversationLastMessage
  history?: ConversationHistory | null
}

export interface Reaction {
  emoji: string
  reactorType: string
  reactorId: string
  reactorName: string
  reactedAt: string
}

export type MessageStatus = 'PENDING' | 'COMPLETED' | 'CANCELLED' | 'FAILED'

interface MessageBase {
  id: string
  conversationId: string
  status: MessageStatus
  content: string
  contentParts: ContentPart[]
  tokenCount: string | null
  reactions?: Reaction[]
  createdAt: string
  updatedAt: string
}

export interface UserMessage extends MessageBase {
  role: 'USER'
  userId: string
  userName: string | null
  /** The model asked; null for a plain message to the other members. */
  askFrom: string | null
}

export interface AssistantMessage extends MessageBase {
  role: 'ASSISTANT'
  modelName: string
  /** The question's id. */
  replyTo: string | null
  /** The parts streamed so far, while the answer is running. */
  activeStreamBuffer?: StreamPart[]
}

export type Message = UserMessage | AssistantMessage

export interface Folder {
  id: string
  workspaceId: string
  name: string
  iconName: string
  iconColor: string
  createdAt: string
  updatedAt: string
}

export interface UserProfile {
  uid: string
  name: string
  email: string
  image: string
  locale: string
  emailVerified: boolean
  joinedAt: string
}

export interface CustomInstructions {
  callName: string
  occupation: string
  traits: string[]
  extra: string
  active: boolean
}

export interface ConversationListPage {
  /** Pinned ones first, then by their last message, newest first. */
  conversations: Conversation[]
  totalPages: number
}

export interface MessageHistoryPage {
  /** Oldest first. */
  messages: Message[]
  /** Fetches the next older page; null on the oldest. */
  nextCursor: string | null
}

export interface SendResult {
  trackingId: string
  conversation: Conversation
  userMessage: UserMessage
  assistantMessage: AssistantMessage | null
}

export interface WorkspaceMember {
  id: string
  userId: string
  name: string
  role: 'ADMIN' | 'MEMBER'
}

export interface Workspace {
  id: string
  name: string
  ownerId: string
  enabled: boolean
  /** Who is charged for what members use. */
  creditUsage: 'OWNER_CREDIT' | 'INDIVIDUAL_CREDIT'
  /** Ids of the models that members may use; empty means every model. */
  whiteList: string[]
  members: WorkspaceMember[]
  createdAt: string
  updatedAt: string
}

export type WorkspacePreview = Pick<Workspace, 'name' | 'enabled' | 'members' | 'whiteList' | 'creditUsage'>

export interface Invitation {
  id: string
  token: string
  status: string
  workspaceId: string
  workspaceName: string
  inviterName: string
  toEmail: string
}

export interface ModelTag {
  id: string
  name: string
  colorCode: string
}

/**
 * The client knows these, and ignores others:
 * - `reasoning.config`: `{ "mode": "enabled", "efforts": ["low", "medium", "high"], "default": "medium" }`. The mode
 *   is `adaptive` if the model chooses its effort itself, up to the chosen one. The efforts are `minimal`, `low`,
 *   `medium`, `high`, `xhigh` and `max`.
 * - `knowledge.cutoff`: `{ "date": "2025-08-20" }`
 * - `lifecycle.config`: `{ "status": "active" }`, or `beta`, `preview`, `retiring`, `legacy`, `deprecated`
 * - `evaluation.artificial-analysis`: `{ "metrics": [{ "key": "coding-index", "value": 52, "unit": "points",
 *   "higherIsBetter": true }] }`, also `intelligence-index`, `omniscience-index`, `math-index`, `output-speed`,
 *   `latency`, `price` and `arena-score`
 */
export interface ModelOption {
  id: string
  name: string
  /** JSON text. */
  value: string
  createdAt: string
  updatedAt: string
}

export interface AttachmentConstraints {
  allowedMimeTypes: string[]
  maxFiles?: number
  maxFileSizeBytes?: number
  requireSameMimeType: boolean
}

export interface ModelEntry {
  id: string
  name: string
  displayName: string
  description: string
  company?: string
  provider?: string
  tags?: ModelTag[]
  options?: ModelOption[]
  outage?: { reason: string } | null
  attachmentConstraints?: AttachmentConstraints | null
  createdAt?: string
}

export interface FavoriteModels {
  models: { modelName: string; index: number }[]
}

export interface Asset {
  id: string
  /**
   * Absolute; ends in `/<id>.<extension>`. The response names the file in `content-disposition`, as a
   * `filename*` in which `'`, `(`, `)` and `*` are percent-encoded too. Browsers must ask again before they
   * show a cached copy, which may have been deleted.
   */
  url: string
  type: string
  mediaType: string
  originalFilename: string | null
  sizeBytes: number
  createdAt: string
}

export interface AssetPage {
  assets: Asset[]
  totalItems: number
  totalPages: number
}

export interface ConversationShare {
  title: string
  messages: {
    role: 'USER' | 'ASSISTANT'
    content: string
    contentParts: ContentPart[]
    createdAt: string
    /** For a question, the model asked. */
    modelName: string | null
  }[]
}

export interface Brain {
  id: string
  workspaceId: string
  name: string
  description: string | null
  digest: string | null
  entryCount: number
  status: string
  createdAt: string
  updatedAt: string
  createdBy?: string
  linkedConversationCount?: number
}

export interface BrainListPage {
  brains: Brain[]
  total: number
  hasNextPage: boolean
}

export interface BrainGraph {
  /** Lets the client remove it when access to the workspace is lost. */
  workspaceId?: string
  nodes: { id: string; title: string; linkCount: number; createdAt: string }[]
  edges: { id: string; source: string; target: string; type: string }[]
}

export interface BrainEntryLink {
  linkId: string
  entryId: string
  title: string
  type: string
  direction: 'out' | 'in'
  rationale: string | null
  createdBy: string
}

export interface BrainEntry {
  entryId: string
  /** As in `BrainGraph`. */
  workspaceId?: string
  title: string
  content: string
  archived: boolean
  enrichmentStatus: string
  createdAt: string
  updatedAt: string
  provenance?: { conversationId: string }
  links: BrainEntryLink[]
}

export interface BrainEntrySearchResult {
  entries: { entryId: string; snippet: string }[]
}

export interface ConversationBrainAttachment {
  brainId: string
  workspaceId: string
}

export interface Lab {
  id: string
}

export interface CouncilPreset {
  /** Sent with each question. */
  key: string
  name: string
  description: string
  isAvailable: boolean
  unavailableReasons: string[]
  /** Names of the models that answer. */
  requiredModels: string[]
  unavailableModels: string[]
}

export interface ResearchConfig {
  availableModels: { modelName: string }[]
  maxDepth?: number
  maxBreadth?: number
  defaultDepth?: number
  defaultBreadth?: number
}

export interface LabMessagePage {
  /** Oldest first, but page 1 holds the newest. */
  messages: Message[]
  totalPages: number
}

export interface StarBalance {
  initialStars: number
  availableStars: number
  extraStars: number
}

export interface UsageRecord {
  id: string
  /** In the language of the call. */
  featureName?: string
  usedStars: number
  createdAt: string
}
