import type { ModelEntry } from '@api/records'
import { trimMessage } from '@api/trimMessage'
import { partitionAttachments } from '@/composer/attachments/attachmentRules'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { isModelAllowed } from '@/models/catalogue/modelRecords'
import {
  clampReasoningEffort,
  parseReasoningConfig,
  type ReasoningEffort,
} from '@/models/selection/reasoningConfig'
import { deriveConversationTitle } from '@/server-state/sending/deriveConversationTitle'
import type { OutgoingMessage, UploadedAttachment } from '@/server-state/sending/sendSnapshot'

/** The part of a submission needed for sending. */
export interface SubmittedMessage
  extends Pick<
    ComposerSubmission,
    'text' | 'mentions' | 'asking' | 'attachments' | 'brainId' | 'reasoningEffort'
  > {
  /** The model selected when the message was queued. */
  modelId?: string
}

export type AskableModel = Pick<ModelEntry, 'id' | 'name' | 'options' | 'attachmentConstraints'>
type ModelAccess = 'ok' | 'loading' | 'inaccessible'

interface AccessRules {
  /** The workspace's allow-list: empty allows every model, null isn't loaded yet. */
  workspaceModelIds: readonly string[] | null
  accessFor: (model: AskableModel) => ModelAccess
}

export interface SendInput extends AccessRules {
  submission: SubmittedMessage
  /** Null for a new conversation. */
  conversationId: string | null
  /** Whether the open conversation is loaded. */
  conversationState: 'loaded' | 'loading' | 'failed'
  workspaceId: string | null | undefined
  workspacesLoaded: boolean
  folderId: string | null
  selectedModel: AskableModel | null
  /** False while the conversation's model is still being looked up. */
  isModelKnown: boolean
  availableModels: readonly AskableModel[]
  titleFallback: string
  now?: () => string
}

/** The texts that tell why a message can't be sent. */
export const SEND_VALIDATION_MESSAGE_KEYS = {
  'empty-content': 'send-empty-content',
  'content-too-long': 'send-content-too-long',
  'conversation-unavailable': 'send-conversation-unavailable',
  'conversation-unreadable': 'send-conversation-unreadable',
  'missing-workspace': 'send-missing-workspace',
  'conversation-required': 'send-conversation-required',
  'attachments-invalid': 'send-attachments-invalid',
  'workspace-unavailable': 'send-workspace-unavailable',
  'model-unavailable': 'send-model-unavailable',
  'model-not-allowed': 'send-model-not-allowed',
  'model-access-loading': 'send-model-access-loading',
  'model-inaccessible': 'send-model-inaccessible',
} as const

export type SendValidationCode = keyof typeof SEND_VALIDATION_MESSAGE_KEYS

/** Refusals that pass once the page has loaded. */
export const LOADING_CODES: readonly SendValidationCode[] = [
  'conversation-unavailable',
  'workspace-unavailable',
  'model-access-loading',
]

export const MESSAGE_CHARACTER_LIMIT = 20_480

/** Validates a submission and returns a snapshot that retries can resend. */
export function validateSend(
  input: SendInput,
): { ok: true; snapshot: OutgoingMessage } | { ok: false; code: SendValidationCode } {
  const { submission, conversationId, workspaceId, folderId } = input
  const refuse = (code: SendValidationCode) => ({ ok: false as const, code })
  const content = trimMessage(submission.text)
  const invalid = checkText(content)
  if (invalid) return refuse(invalid)
  if (conversationId && input.conversationState === 'loading') return refuse('conversation-unavailable')
  if (conversationId && input.conversationState === 'failed') return refuse('conversation-unreadable')
  if (!workspaceId) return refuse(input.workspacesLoaded ? 'missing-workspace' : 'workspace-unavailable')

  const { attachments } = submission
  const message = {
    workspaceId,
    folderId,
    conversationId,
    content,
    attachments,
    attachmentIds: attachments.map(({ id }) => id),
    title: deriveConversationTitle(content, input.titleFallback),
    createdAt: input.now?.() ?? new Date().toISOString(),
  }
  const asksModel = submission.asking || submission.mentions.length > 0
  if (!asksModel) {
    if (!conversationId) return refuse('conversation-required')
    if (attachments.length) return refuse('attachments-invalid')
    return { ok: true, snapshot: { ...message, kind: 'message', askFrom: null, brainId: null } }
  }

  if (!input.workspaceModelIds) return refuse('workspace-unavailable')
  const isModelGiven = !!submission.modelId || submission.mentions.length > 0
  if (!isModelGiven && !input.isModelKnown) return refuse('conversation-unavailable')
  const model = resolveSendModel({ ...input, mentions: submission.mentions })
  const denial = checkModel(model, attachments, input)
  if (!model || denial) return refuse(denial ?? 'model-unavailable')
  const config = parseReasoningConfig(model)
  const effort = submission.reasoningEffort as ReasoningEffort | null
  const reasoning = effort && config.enabled ? clampReasoningEffort(effort, config) : undefined
  const snapshot: OutgoingMessage = {
    ...message,
    kind: 'asking-ai',
    askFrom: model.name,
    brainId: conversationId === null ? submission.brainId : null,
    ...(reasoning && { reasoning }),
    ...(submission.mentions[0] && { mention: submission.mentions[0] }),
  }
  return { ok: true, snapshot }
}

/** The first mentioned model, else the selected one. */
export function resolveSendModel<Model extends AskableModel>({
  mentions,
  selectedModel,
  availableModels,
}: {
  mentions: readonly { id: string }[]
  selectedModel: Model | null
  availableModels: readonly Model[]
}): Model | null {
  const [mentioned] = mentions
  if (!mentioned) return selectedModel
  return availableModels.find(({ id }) => id === mentioned.id) ?? null
}

export function checkText(content: string): SendValidationCode | null {
  if (!content) return 'empty-content'
  return content.length > MESSAGE_CHARACTER_LIMIT ? 'content-too-long' : null
}

/** Why the model can't be asked, or doesn't take these files. */
export function checkModel(
  model: AskableModel | null,
  attachments: readonly UploadedAttachment[],
  { workspaceModelIds, accessFor }: AccessRules,
): SendValidationCode | null {
  if (!model) return 'model-unavailable'
  if (!isModelAllowed(model, workspaceModelIds)) return 'model-not-allowed'
  const access = accessFor(model)
  if (access === 'inaccessible') return 'model-inaccessible'
  const { rejected } = partitionAttachments(model.attachmentConstraints, attachments)
  if (rejected.length) return 'attachments-invalid'
  return access === 'loading' ? 'model-access-loading' : null
}
