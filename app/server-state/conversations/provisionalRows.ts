import { previewOf } from '@api/messagePreview'
import type { Conversation } from '@api/records'
import type { SendFailure } from '../sending/sendFailure'
import type { SendOperation } from '../sending/sendLifecycle'
import { resolveAdoptedConversationId } from './conversationIds'

/** The sidebar row of a new conversation whose first message is being sent. */
export interface ProvisionalConversationRow {
  kind: 'provisional'
  id: string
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
  /** A workspace or folder id. */
  parentId: string
  titleOverrides: ReadonlyMap<string, string>
  /** Default titles, replaced by the message's text, or else by the last of them. */
  placeholderTitles: readonly string[]
}

const canonicalRows = new WeakMap<Conversation, CanonicalConversationRow>()

/** Returns the same object while nothing changes, so that unchanged rows don't render again. */
function canonicalRow(conversation: Conversation, title: string): CanonicalConversationRow {
  const known = canonicalRows.get(conversation)
  if (known?.title === title) return known
  const row: CanonicalConversationRow = { ...conversation, title, kind: 'canonical' }
  canonicalRows.set(conversation, row)
  return row
}

/** Adds provisional conversations to a list's rows. */
export function withProvisionalRows(
  conversations: readonly Conversation[],
  operations: readonly SendOperation[],
  { workspaceId, parentId, titleOverrides, placeholderTitles }: RowsOptions,
): ConversationRow[] {
  const rows: ConversationRow[] = conversations.map((conversation) => {
    const hasTitle = conversation.title !== '' && !placeholderTitles.includes(conversation.title)
    const title = hasTitle
      ? conversation.title
      : (titleOverrides.get(conversation.id) ?? placeholderTitles.at(-1)!)
    return canonicalRow(conversation, title)
  })
  const known = new Set(rows.map(({ id }) => id))
  const beginning = operations
    .filter(({ status, snapshot }) => status !== 'ACKNOWLEDGED' && !snapshot.conversationId)
    .map(buildProvisionalConversationRow)
    // One that could not be sent is also listed outside its folder, which may be gone.
    .filter(
      (row) =>
        row.workspaceId === workspaceId &&
        (row.parentId === parentId || (row.status === 'FAILED' && parentId === workspaceId)),
    )
    // The conversation may be listed before its first message is acknowledged.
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
