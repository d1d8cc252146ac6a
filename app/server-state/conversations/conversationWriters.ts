import type { ConversationStatusEvent } from '@api/events'
import type { Conversation, ConversationHistory, ConversationLastMessage } from '@api/records'
import { hashKey, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { changeJournalOf } from '../cache/changeJournal'
import { persistenceOf, persistQueries } from '../cache/persistence'
import { persistWhenIdle } from '../cache/persistWhenIdle'
import { conversationQueryKeys, parseConversationQueryKey } from '../query-keys/conversationQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { isOwnDeletion } from '../removal/ownDeletions'
import {
  type ConversationData,
  cachedCopiesOf,
  findConversation,
  insertConversation,
  mapConversation,
  mayHoldConversation,
  removeConversation,
} from './conversationCopies'
import { type ConversationPages, flattenConversationPages } from './conversationPages'

/** How long server lists may lag after a create or delete. */
export const LIST_LAG_MS = 10_000
const MAX_STATUS_RECORDS = 500

type NewConversation = Conversation & { fallbackWorkspaceId?: string }

/** Patches every cached copy of the conversation: its detail, list rows and search results. */
export function patchConversation(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
  change: (conversation: Conversation) => Conversation,
) {
  changeJournalOf(queryClient).write<ConversationData>({
    uid,
    conversationId,
    concerns: (queryKey) => mayHoldConversation(queryKey, uid, conversationId),
    apply: (data) => mapConversation(data, conversationId, change),
  })
}

export function applyConversationTitleUpdate(
  queryClient: QueryClient,
  uid: string,
  { conversationId, title }: { conversationId: string; title: string },
) {
  patchConversation(queryClient, uid, conversationId, (row) => ({ ...row, title }))
  persistConversationRecords(queryClient, uid, conversationId)
}

export function applyConversationPinChange(
  queryClient: QueryClient,
  uid: string,
  { conversationId, isPinned }: { conversationId: string; isPinned: boolean },
) {
  const pin = (row: Conversation) => ({ ...row, isPinned, pinnedAt: isPinned ? row.pinnedAt : null })
  patchConversation(queryClient, uid, conversationId, pin)
  persistConversationRecords(queryClient, uid, conversationId)
}

/** Ignores a message that is older than the cached last one. */
export function applyConversationActivity(
  queryClient: QueryClient,
  uid: string,
  { conversationId, lastMessage }: { conversationId: string; lastMessage: ConversationLastMessage },
) {
  patchConversation(queryClient, uid, conversationId, (row) =>
    row.lastMessage && Date.parse(row.lastMessage.updatedAt) > Date.parse(lastMessage.updatedAt)
      ? row
      : { ...row, lastMessage },
  )
  persistConversationRecords(queryClient, uid, conversationId)
}

/** Writes a conversation's compaction summary into the cache. */
export function applyConversationHistoryUpdate(
  queryClient: QueryClient,
  uid: string,
  { conversationId, history }: { conversationId: string; history: ConversationHistory },
) {
  patchConversation(queryClient, uid, conversationId, (row) => ({ ...row, history }))
  persistConversationRecords(queryClient, uid, conversationId)
}

interface StatusRecord {
  status: ConversationStatusEvent['status']
  /** The question that is, or was, being answered. */
  parentMessageId?: string
}

const statusRecords = new Map<string, StatusRecord>()

export function applyConversationStatus(
  queryClient: QueryClient,
  uid: string,
  event: ConversationStatusEvent,
) {
  const { conversationId, status } = event
  recordConversationStatus(uid, event)
  patchConversation(queryClient, uid, conversationId, (row) =>
    row.status === status ? row : { ...row, status },
  )
  persistConversationRecords(queryClient, uid, conversationId)
}

function recordConversationStatus(
  uid: string,
  { conversationId, status, parentMessageId }: ConversationStatusEvent,
) {
  const key = `${uid}:${conversationId}`
  const previous = statusRecords.get(key)
  const parent = parentMessageId ?? (status === 'IDLE' ? previous?.parentMessageId : undefined)
  statusRecords.delete(key)
  statusRecords.set(key, { status, ...(parent && { parentMessageId: parent }) })
  if (statusRecords.size > MAX_STATUS_RECORDS) statusRecords.delete(statusRecords.keys().next().value!)
}

/** Whether a status event about the answer to this question has arrived. */
export function isStatusKnown(uid: string, conversationId: string, parentMessageId: string): boolean {
  return statusRecords.get(`${uid}:${conversationId}`)?.parentMessageId === parentMessageId
}

/** Inserts a new conversation into its list. Returns false if its workspace is unknown. */
export function insertCreatedConversation(
  queryClient: QueryClient,
  uid: string,
  { fallbackWorkspaceId, ...conversation }: NewConversation,
): boolean {
  const workspaceId =
    conversation.workspaceId || fallbackWorkspaceId || findWorkspace(queryClient, uid, conversation.parentId)
  if (!workspaceId) return false
  const row = { ...conversation, workspaceId }
  const isKnown = cachedCopiesOf(queryClient, uid, row.id).length > 0
  placeConversation(queryClient, uid, row, isKnown ? undefined : LIST_LAG_MS)
  // Opening it then needs no request.
  queryClient.setQueryData<Conversation>(conversationQueryKeys.detail(uid, row.id), (known) => known ?? row)
  return true
}

/** Inserts the row into its own list and removes it from all others. A deleted one stays away. */
export function placeConversation(queryClient: QueryClient, uid: string, row: Conversation, lagMs?: number) {
  const { id: conversationId, workspaceId, parentId } = row
  if (isOwnDeletion(conversationId) || deletedRecordsOf(queryClient).conversations.has(conversationId)) return
  const owner =
    parentId === workspaceId
      ? conversationQueryKeys.sidebar(uid, workspaceId)
      : conversationQueryKeys.folder(uid, parentId)
  const isOwner = (queryKey: QueryKey) => hashKey(queryKey) === hashKey(owner)
  /** The insertion may run again later, when the detail is newer than `row`. */
  const current = () =>
    queryClient.getQueryData<Conversation>(conversationQueryKeys.detail(uid, conversationId)) ?? row
  changeJournalOf(queryClient).write<ConversationPages>({
    uid,
    conversationId,
    concerns: conversationQueryKeys.lists(uid),
    apply: (data, queryKey) =>
      isOwner(queryKey) ? insertConversation(data, current()) : removeConversation(data, conversationId),
    lagMs,
    isShownBy: (data, queryKey) => isOwner(queryKey) && !!findConversation(data, conversationId),
  })
}

/** Looks up the workspace in the cached lists. */
function findWorkspace(queryClient: QueryClient, uid: string, parentId: string): string | undefined {
  if (queryClient.getQueryData(conversationQueryKeys.sidebar(uid, parentId))) return parentId
  const folder = queryClient.getQueryData<ConversationPages>(conversationQueryKeys.folder(uid, parentId))
  return flattenConversationPages(folder).find(({ workspaceId }) => workspaceId)?.workspaceId
}

/** A null parent is the root of the workspace. */
export async function moveConversationInCache(
  queryClient: QueryClient,
  uid: string,
  { conversationId, parentId }: { conversationId: string; parentId: string | null },
) {
  const move = (row: Conversation) => ({ ...row, parentId: parentId ?? row.workspaceId })
  changeJournalOf(queryClient).forget({ uid, conversationId, onlyLag: true })
  patchConversation(queryClient, uid, conversationId, move)
  const [copy] = cachedCopiesOf(queryClient, uid, conversationId)
  if (copy?.conversation.workspaceId) placeConversation(queryClient, uid, copy.conversation)
  persistConversationRecords(queryClient, uid, conversationId)
  await invalidateConversationLists(queryClient, uid)
}

/** Replaces the last message in list rows while it is being deleted. Returns a function that restores it. */
export function replaceLastMessage(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
  deleted: ConversationLastMessage,
  replacement: ConversationLastMessage | undefined,
): () => void {
  const exchange = (from: ConversationLastMessage | undefined, to: ConversationLastMessage | undefined) =>
    patchConversation(queryClient, uid, conversationId, (row) =>
      isSameSummary(row.lastMessage, from) ? { ...row, lastMessage: to } : row,
    )
  exchange(deleted, replacement)
  return () => exchange(replacement, deleted)
}

function isSameSummary(a: ConversationLastMessage | undefined, b: ConversationLastMessage | undefined) {
  return a?.updatedAt === b?.updatedAt && a?.content === b?.content && a?.userId === b?.userId
}

export async function invalidateConversationLists(queryClient: QueryClient, uid: string) {
  await queryClient.invalidateQueries({ queryKey: conversationQueryKeys.lists(uid) })
}

/** Updates or removes the persisted copies to match the query cache. */
export function persistConversationRecords(queryClient: QueryClient, uid: string, conversationId: string) {
  persistWhenIdle(`conversation:${uid}:${conversationId}`, () => {
    const detail = conversationQueryKeys.detail(uid, conversationId)
    const held = cachedCopiesOf(queryClient, uid, conversationId).map(({ queryKey }) => queryKey)
    const keys = [detail, ...held]
    const isInSidebar = held.some((queryKey) => parseConversationQueryKey(queryKey)?.kind === 'sidebar')
    return Promise.all([
      ...keys.map((queryKey) => persistQueries(queryClient, { queryKey, exact: true })),
      !isInSidebar && dropColdSidebars(queryClient, uid, conversationId),
    ])
  })
}

/** A persisted list that isn't in the query cache can't be patched, so it is removed. */
function dropColdSidebars(queryClient: QueryClient, uid: string, conversationId: string) {
  return persistenceOf(queryClient).conversation.removePersistedQueries({
    queryKey: conversationQueryKeys.lists(uid),
    predicate: ({ queryKey, data }) =>
      !queryClient.getQueryData(queryKey) &&
      findConversation(data as ConversationData, conversationId) !== undefined,
    invalidationKey: `conversation-cold-rows:${uid}:${conversationId}`,
  })
}

export async function purgePersistedConversation(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
) {
  await persistenceOf(queryClient).conversation.removePersistedQueries({
    queryKey: conversationQueryKeys.byUser(uid),
    predicate: ({ queryKey, data }) =>
      mayHoldConversation(queryKey, uid, conversationId) &&
      findConversation(data as ConversationData, conversationId) !== undefined,
    invalidationKey: `conversation-purge:${uid}:${conversationId}`,
  })
}

/** For a deleted conversation: drops pending changes that could insert it again. */
export function forgetConversationPending(queryClient: QueryClient, uid: string, conversationId: string) {
  changeJournalOf(queryClient).forget({ uid, conversationId })
  statusRecords.delete(`${uid}:${conversationId}`)
}

/** Without an id, for all users. */
export function forgetConversationRegistries(queryClient: QueryClient, uid?: string) {
  changeJournalOf(queryClient).forget({ uid })
  for (const key of statusRecords.keys()) if (!uid || key.startsWith(`${uid}:`)) statusRecords.delete(key)
}
