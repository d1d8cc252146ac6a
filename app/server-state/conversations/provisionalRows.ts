import { previewOf } from '@api/messagePreview'
import type { Conversation } from '@api/records'
import type { SendFailure } from '../sending/sendFailure'
import type { SendOperation } from '../sending/sendLifecycle'
import { resolveAdoptedConversationId } from './conversationIds'

/** Stands in the sidebar for a new conversation whose first message is on its way. */
export interface ProvisionalConversationRow {
  kind: 'provisional'
  id: string
  /** For retry and discard. */
  localMessageId: string
  title: string
  workspaceId: string
  parentId: string
  status: 'PENDING' | 'FAILED'
  failureKind: SendFailure['kind'] | null
  isPinned: false
  pinnedAt: null
  createdAt: string
  updatedAt: string
  lastMessage: { content: string; updatedAt: string }
}

export type CanonicalConversationRow = Conversation & { kind: 'canonical' }
export type ConversationRow = CanonicalConversationRow | ProvisionalConversationRow

interface RowsOptions {
  workspaceId: string
  /** The list's owner: the workspace at its root, else a folder. */
  parentId: string
  titleOverrides: ReadonlyMap<string, string>
  /** Titles that only say that there is none yet. */
  placeholderTitles: readonly string[]
}

const canonicalRows = new WeakMap<Conversation, CanonicalConversationRow>()

/** The same row as long as nothing of it changes, so that long lists redraw only what did. */
function canonicalRow(conversation: Conversation, title: string): CanonicalConversationRow {
  const known = canonicalRows.get(conversation)
  if (known?.title === title) return known
  const row: CanonicalConversationRow = { ...conversation, title, kind: 'canonical' }
  canonicalRows.set(conversation, row)
  return row
}

/** A list's rows, with the conversations that the user is only just beginning. */
export function withProvisionalRows(
  conversations: readonly Conversation[],
  operations: readonly SendOperation[],
  { workspaceId, parentId, titleOverrides, placeholderTitles }: RowsOptions,
): ConversationRow[] {
  const rows: ConversationRow[] = conversations.map((conversation) => {
    const hasTitle = conversation.title !== '' && !placeholderTitles.includes(conversation.title)
    const title = hasTitle ? conversation.title : (titleOverrides.get(conversation.id) ?? conversation.title)
    return canonicalRow(conversation, title)
  })
  const known = new Set(rows.map(({ id }) => id))
  const beginning = operations
    .filter(({ status, snapshot }) => status !== 'ACKNOWLEDGED' && !snapshot.conversationId)
    .map(buildProvisionalConversationRow)
    .filter((row) => row.workspaceId === workspaceId && row.parentId === parentId)
    // The service may have listed the conversation before it acknowledges the message.
    .filter((row) => !known.has(resolveAdoptedConversationId(row.id) ?? row.id))
  return [...rows, ...beginning]
}

export function buildProvisionalConversationRow(operation: SendOperation): ProvisionalConversationRow {
  const { conversationId, localMessageId, status, failure, snapshot } = operation
  const { title, workspaceId, folderId, createdAt, content } = snapshot
  return {
    kind: 'provisional',
    id: conversationId,
    localMessageId,
    title,
    workspaceId,
    parentId: folderId ?? workspaceId,
    status: status === 'FAILED' ? 'FAILED' : 'PENDING',
    failureKind: failure?.kind ?? null,
    isPinned: false,
    pinnedAt: null,
    createdAt,
    updatedAt: createdAt,
    lastMessage: { content: previewOf(content), updatedAt: createdAt },
  }
}
