import type { ServiceEvents } from '@api/events'
import type {
  Brain,
  BrainEntry,
  BrainEntrySearchResult,
  BrainListPage,
  ConversationBrainAttachment,
} from '@api/records'
import type { InfiniteData, QueryClient } from '@tanstack/vue-query'
import { write } from '../cache/cacheWriters'
import { persistQueries } from '../cache/persistence'
import { brainQueryKeys } from '../query-keys/brainQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { addNode, type Graph, removeEdge, removeNode, renameNode } from './graphChanges'

type Payload<Name extends keyof ServiceEvents> = ServiceEvents[Name]
type BrainPages = InfiniteData<BrainListPage, number>

export async function applyBrainCreated(queryClient: QueryClient, uid: string, brain: Brain) {
  const list = brainQueryKeys.list(uid, brain.workspaceId)
  if (deletedRecordsOf(queryClient).brains.has(brain.id)) return
  write<BrainPages>(queryClient, uid, list, (data) => putBrain(data, brain))
  await persistQueries(queryClient, { queryKey: list, exact: true })
}

export async function applyBrainDeleted(
  queryClient: QueryClient,
  uid: string,
  { brainId, workspaceId }: Payload<'brain:deleted'>,
) {
  const list = brainQueryKeys.list(uid, workspaceId)
  const deleted = deletedRecordsOf(queryClient).brains
  // Our own deletion is reported by the response and by an event; the total may only drop once.
  let isNews = !deleted.has(brainId)
  deleted.add(brainId)
  // The journal applies this again to later responses, whose totals are already right.
  write<BrainPages>(queryClient, uid, list, (data) => removeBrain(data, brainId, isNews))
  isNews = false
  // A screen that still shows the Brain reads it again, and gets a 404.
  queryClient.removeQueries({ queryKey: brainQueryKeys.detail(uid, brainId), type: 'inactive' })
  write<ConversationBrainAttachment | null>(
    queryClient,
    uid,
    brainQueryKeys.attachments(uid),
    (attachment) => (attachment?.brainId === brainId ? null : attachment),
  )
  await persistQueries(queryClient, { queryKey: list, exact: true })
}

export async function applyBrainUpdated(
  queryClient: QueryClient,
  uid: string,
  { brainId, ...fields }: { brainId: string } & Partial<Brain>,
) {
  const patch = (brain: Brain) => (brain.id === brainId ? { ...brain, ...fields } : brain)
  write<BrainPages>(queryClient, uid, brainQueryKeys.lists(uid), (data) => mapBrains(data, patch))
  write<Brain>(queryClient, uid, brainQueryKeys.detail(uid, brainId), patch)
  await persistQueries(queryClient, { queryKey: brainQueryKeys.lists(uid) })
}

export async function applyBrainEntryCreated(
  queryClient: QueryClient,
  uid: string,
  { brainId, entryId, title, entryCount }: Payload<'brain:entry_created'>,
) {
  if (deletedRecordsOf(queryClient).entries.has(entryId)) return
  const node = { id: entryId, title, linkCount: 0, createdAt: new Date().toISOString() }
  write<Graph>(queryClient, uid, brainQueryKeys.graph(uid, brainId), (graph) => addNode(graph, node))
  await applyBrainUpdated(queryClient, uid, { brainId, entryCount })
}

export function renameEntry(
  queryClient: QueryClient,
  uid: string,
  { brainId, entryId, title }: Payload<'brain:entry_updated'>,
) {
  write<Graph>(queryClient, uid, brainQueryKeys.graph(uid, brainId), (graph) =>
    renameNode(graph, entryId, title),
  )
  write<BrainEntry>(queryClient, uid, brainQueryKeys.entry(uid, entryId), (entry) => ({ ...entry, title }))
  write<BrainEntry>(queryClient, uid, brainQueryKeys.entries(uid), (entry) =>
    entry.links.some((link) => link.entryId === entryId)
      ? { ...entry, links: entry.links.map((link) => (link.entryId === entryId ? { ...link, title } : link)) }
      : entry,
  )
}

export async function applyBrainEntryDeleted(
  queryClient: QueryClient,
  uid: string,
  { brainId, entryId, entryCount }: Payload<'brain:entry_deleted'>,
) {
  deletedRecordsOf(queryClient).entries.add(entryId)
  write<Graph>(queryClient, uid, brainQueryKeys.graph(uid, brainId), (graph) => removeNode(graph, entryId))
  queryClient.removeQueries({ queryKey: brainQueryKeys.entry(uid, entryId), type: 'inactive' })
  removeLinks(queryClient, uid, (link) => link.entryId === entryId)
  write<BrainEntrySearchResult>(queryClient, uid, brainQueryKeys.entrySearches(uid, brainId), (found) =>
    found.entries.some((hit) => hit.entryId === entryId)
      ? { ...found, entries: found.entries.filter((hit) => hit.entryId !== entryId) }
      : found,
  )
  if (entryCount !== undefined) await applyBrainUpdated(queryClient, uid, { brainId, entryCount })
}

export function applyBrainLinkDeleted(
  queryClient: QueryClient,
  uid: string,
  { brainId, linkId }: Payload<'brain:link_deleted'>,
) {
  write<Graph>(queryClient, uid, brainQueryKeys.graph(uid, brainId), (graph) => removeEdge(graph, linkId))
  removeLinks(queryClient, uid, (link) => link.linkId === linkId)
}

export function applyConversationBrainUnlinked(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
) {
  const queryKey = brainQueryKeys.attachment(uid, conversationId)
  write<ConversationBrainAttachment | null>(queryClient, uid, queryKey, () => null)
}

function removeLinks(
  queryClient: QueryClient,
  uid: string,
  isGone: (link: BrainEntry['links'][number]) => boolean,
) {
  write<BrainEntry>(queryClient, uid, brainQueryKeys.entries(uid), (entry) =>
    entry.links.some(isGone) ? { ...entry, links: entry.links.filter((link) => !isGone(link)) } : entry,
  )
}

function mapBrains(data: BrainPages, change: (brain: Brain) => Brain): BrainPages {
  const pages = data.pages.map((page) => {
    const brains = page.brains.map(change)
    return brains.some((brain, index) => brain !== page.brains[index]) ? { ...page, brains } : page
  })
  return { ...data, pages }
}

function putBrain(data: BrainPages, brain: Brain): BrainPages {
  if (holds(data, brain.id)) return mapBrains(data, (row) => (row.id === brain.id ? brain : row))
  const pages = data.pages.map((page, index) => ({
    ...page,
    brains: index === 0 ? [brain, ...page.brains] : page.brains,
    total: page.total + 1,
  }))
  return { ...data, pages }
}

/** Lowers the total also for a Brain outside the loaded pages, if the deletion is new. */
function removeBrain(data: BrainPages, brainId: string, isNews: boolean): BrainPages {
  const loaded = data.pages.flatMap(({ brains }) => brains).length
  const hasOthers = loaded < (data.pages[0]?.total ?? 0)
  if (!holds(data, brainId) && !(isNews && hasOthers)) return data
  const pages = data.pages.map((page) => ({
    ...page,
    brains: page.brains.filter(({ id }) => id !== brainId),
    total: Math.max(0, page.total - 1),
  }))
  return { ...data, pages }
}

const holds = (data: BrainPages, brainId: string) =>
  data.pages.some(({ brains }) => brains.some(({ id }) => id === brainId))
