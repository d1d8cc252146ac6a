import {
  boolean,
  type Check,
  count,
  flag,
  id,
  listIfAny,
  listOf,
  number,
  object,
  oneOf,
  optional,
  optionalText,
  or,
  orNull,
  record,
  text,
  textOrNull,
  time,
} from './checks'
import type { ContentPart, StreamPart } from './content'
import { readReactions } from './reactions'
import type * as records from './records'

/**
 * How the client reads the records of `records.ts`. Without a field of the kind `id`, `object` or `oneOf` a
 * record can't be used; every other field has a default.
 */

export const conversationStatus = oneOf('IDLE', 'BUSY', 'STREAMING')

export const lastMessage: Check<records.ConversationLastMessage> = record({
  userId: textOrNull,
  content: text,
  role: oneOf('USER', 'ASSISTANT'),
  updatedAt: time,
})

export const compaction: Check<records.ConversationHistory> = record({
  id,
  summary: id,
  until: time,
  untilMessageId: id,
})

/** The client adds fields of its own to conversations and messages. */
const open = { open: true }

export const conversation = record<records.Conversation>(
  {
    id,
    title: text,
    workspaceId: (raw) => (typeof raw === 'string' ? raw : ''),
    parentId: or(id, ''),
    status: or(conversationStatus, 'IDLE'),
    isPinned: flag,
    pinnedAt: textOrNull,
    createdAt: time,
    updatedAt: time,
    lastMessage: optional(lastMessage),
    history: orNull(compaction),
  },
  open,
)

const messageFields = {
  id,
  conversationId: or(id, ''),
  status: or(oneOf('COMPLETED', 'PENDING', 'CANCELLED', 'FAILED'), 'COMPLETED'),
  content: text,
  contentParts: listIfAny(object as Check<ContentPart>),
  tokenCount: orNull<string>((raw, odd) => text(Number.isFinite(raw) ? String(raw) : raw, odd)),
  reactions: optional(readReactions),
  createdAt: time,
  updatedAt: time,
}

const question = record<records.UserMessage>(
  { ...messageFields, role: oneOf('USER'), userId: or(id, ''), userName: textOrNull, askFrom: textOrNull },
  open,
)

const answer = record<records.AssistantMessage>(
  {
    ...messageFields,
    role: oneOf('ASSISTANT'),
    modelName: or(id, ''),
    replyTo: textOrNull,
    activeStreamBuffer: optional(listOf(object as Check<StreamPart>)),
  },
  open,
)

const isQuestion = (raw: unknown) => (raw as Partial<records.Message> | null)?.role === 'USER'

export const message: Check<records.Message> = (raw, odd) => (isQuestion(raw) ? question : answer)(raw, odd)

export const folder = record<records.Folder>({
  id,
  workspaceId: or(id, ''),
  name: or(id, ''),
  iconName: or(id, ''),
  iconColor: or(id, ''),
  createdAt: time,
  updatedAt: time,
})

const profileFields = {
  uid: or(id, ''),
  name: text,
  email: text,
  image: text,
  locale: text,
  emailVerified: or(boolean, true),
}
export const userProfile = record<records.UserProfile>({ ...profileFields, joinedAt: time })
export const changedProfile = record({ ...profileFields, createdAt: time })

export const customInstructions = record<records.CustomInstructions>({
  callName: text,
  occupation: text,
  traits: listIfAny(id),
  extra: text,
  active: flag,
})

export const conversationPage = record<records.ConversationListPage>({
  conversations: listOf(conversation),
  totalPages: count,
})

export const messageHistoryPage = record<records.MessageHistoryPage>({
  messages: listOf(message),
  nextCursor: textOrNull,
})

export const sendResult = record<records.SendResult>({
  trackingId: id,
  conversation,
  userMessage: question,
  assistantMessage: orNull(answer),
})

const member = record<records.WorkspaceMember>({
  id,
  userId: id,
  name: text,
  role: or(oneOf('ADMIN', 'MEMBER'), 'MEMBER'),
})

const workspaceFields = {
  name: or(id, ''),
  enabled: or(boolean, true),
  creditUsage: or(oneOf('OWNER_CREDIT', 'INDIVIDUAL_CREDIT'), 'OWNER_CREDIT'),
  whiteList: listIfAny(id),
  members: listIfAny(member),
}
export const workspacePreview = record<records.WorkspacePreview>(workspaceFields)
export const workspace = record<records.Workspace>({
  ...workspaceFields,
  id,
  ownerId: or(id, ''),
  createdAt: time,
  updatedAt: time,
})

export const invitation = record<records.Invitation>({
  id,
  // Empty for those who have sent it.
  token: text,
  status: or(id, 'PENDING'),
  workspaceId: text,
  workspaceName: text,
  inviterName: text,
  toEmail: text,
})

export const modelEntry = record<records.ModelEntry>({
  id,
  name: id,
  displayName: text,
  description: text,
  company: optionalText,
  provider: optionalText,
  tags: optional(listOf(record<records.ModelTag>({ id: text, name: id, colorCode: text }))),
  options: optional(
    listOf(
      record<records.ModelOption>({ id: text, name: id, value: text, createdAt: time, updatedAt: time }),
    ),
  ),
  outage: orNull(record({ reason: text })),
  attachmentConstraints: orNull(
    record<records.AttachmentConstraints>({
      allowedMimeTypes: listOf(id),
      maxFiles: optional(number),
      maxFileSizeBytes: optional(number),
      requireSameMimeType: flag,
    }),
  ),
  createdAt: optionalText,
})

export const favoriteModels = record<records.FavoriteModels>({
  models: listOf(record({ modelName: id, index: count })),
})

export const asset = record<records.Asset>({
  id,
  url: id,
  type: text,
  mediaType: text,
  originalFilename: textOrNull,
  sizeBytes: count,
  createdAt: time,
})

export const assetPage = record<records.AssetPage>({
  assets: listOf(asset),
  totalItems: count,
  totalPages: count,
})

export const conversationShare = record<records.ConversationShare>({
  title: text,
  messages: listOf(
    record({
      role: oneOf('USER', 'ASSISTANT'),
      content: text,
      contentParts: messageFields.contentParts,
      createdAt: time,
      modelName: textOrNull,
    }),
  ),
})

export const brain = record<records.Brain>({
  id,
  workspaceId: text,
  name: text,
  description: textOrNull,
  digest: textOrNull,
  entryCount: count,
  status: text,
  createdAt: time,
  updatedAt: time,
  createdBy: optionalText,
  linkedConversationCount: optional(number),
})

export const brainListPage = record<records.BrainListPage>({
  brains: listOf(brain),
  total: count,
  hasNextPage: flag,
})

export const brainGraph = record<records.BrainGraph>({
  workspaceId: optionalText,
  nodes: listOf(record({ id, title: text, linkCount: count, createdAt: time })),
  edges: listIfAny(record({ id, source: id, target: id, type: text })),
})

export const brainEntry = record<records.BrainEntry>({
  entryId: id,
  workspaceId: optionalText,
  title: text,
  content: text,
  archived: flag,
  enrichmentStatus: text,
  createdAt: time,
  updatedAt: time,
  provenance: optional(record({ conversationId: id })),
  links: listIfAny(
    record<records.BrainEntryLink>({
      linkId: id,
      entryId: id,
      title: text,
      type: text,
      direction: or(oneOf('out', 'in'), 'out'),
      rationale: textOrNull,
      createdBy: text,
    }),
  ),
})

export const brainSearch = record<records.BrainEntrySearchResult>({
  entries: listOf(record({ entryId: id, snippet: text })),
})

export const brainAttachment = record<records.ConversationBrainAttachment>({ brainId: id, workspaceId: text })

export const lab = record<records.Lab>({ id })

export const councilPreset = record<records.CouncilPreset>({
  key: id,
  name: text,
  description: text,
  isAvailable: or(boolean, true),
  unavailableReasons: listIfAny(id),
  requiredModels: listIfAny(id),
  unavailableModels: listIfAny(id),
})

const namedModel = record({ modelName: id })
export const accessibleModels = listOf(namedModel)

export const researchConfig = record<records.ResearchConfig>({
  availableModels: listOf(namedModel),
  maxDepth: optional(number),
  maxBreadth: optional(number),
  defaultDepth: optional(number),
  defaultBreadth: optional(number),
})

export const labMessagePage = record<records.LabMessagePage>({
  messages: listOf(message),
  totalPages: count,
})

export const starBalance = record<records.StarBalance>({
  initialStars: count,
  availableStars: count,
  extraStars: count,
})

export const usage = record({
  usages: listOf(
    record<records.UsageRecord>({ id, featureName: optionalText, usedStars: count, createdAt: time }),
  ),
})
