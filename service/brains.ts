import { randomUUID } from 'node:crypto'
import type { Brain, BrainEntry, BrainEntryLink } from '../api/records'
import { searchEntries } from './brainSearch'
import { audience, type ConversationRow } from './conversations'
import { ServiceError, type Services } from './route'
import type { Store } from './store'
import { memberIds, requireMember } from './workspaces'

export interface BrainRow {
  id: string
  workspaceId: string
  name: string
  description: string | null
  digest: string | null
  createdBy: string
  createdAt: string
  updatedAt: string
  entryCount: number
  linkedConversationCount: number
}

interface EntryRow {
  id: string
  brainId: string
  title: string
  content: string
  archived: number
  enrichmentStatus: string
  conversationId: string | null
  createdAt: string
  updatedAt: string
}

export const BRAIN_COLUMNS = `brains.*,
  (SELECT count(*) FROM brain_entries WHERE brainId = brains.id) AS entryCount,
  (SELECT count(*) FROM conversations WHERE conversations.brainId = brains.id) AS linkedConversationCount
  FROM brains`

export const toBrain = (row: BrainRow): Brain => ({
  id: row.id,
  workspaceId: row.workspaceId,
  name: row.name,
  description: row.description,
  digest: row.digest,
  entryCount: row.entryCount,
  status: 'ACTIVE',
  createdAt: row.createdAt,
  updatedAt: row.updatedAt,
  createdBy: row.createdBy,
  linkedConversationCount: row.linkedConversationCount,
})

export function findBrain(store: Store, id: string): Brain | undefined {
  const row = store.one<BrainRow>(`SELECT ${BRAIN_COLUMNS} WHERE id = ?`, id)
  return row && toBrain(row)
}

export function requireBrain(store: Store, id: string, uid: string): Brain {
  const brain = findBrain(store, id)
  if (!brain) throw new ServiceError(404, 'BRAIN_NOT_FOUND')
  requireMember(store, brain.workspaceId, uid)
  return brain
}

export function requireEntry(store: Store, id: string, uid: string) {
  const entry = store.one<EntryRow>('SELECT * FROM brain_entries WHERE id = ?', id)
  if (!entry) throw new ServiceError(404, 'BRAIN_ENTRY_NOT_FOUND')
  return { entry, brain: requireBrain(store, entry.brainId, uid) }
}

export function readEntry(store: Store, id: string): BrainEntry {
  const row = store.one<EntryRow & Pick<Brain, 'workspaceId'> & { isSourceKept: number }>(
    `SELECT brain_entries.*, workspaceId,
       EXISTS (SELECT 1 FROM conversations WHERE id = conversationId) AS isSourceKept
     FROM brain_entries JOIN brains ON brains.id = brainId
     WHERE brain_entries.id = ?`,
    id,
  )!
  const links = store.all<BrainEntryLink>(
    `SELECT brain_links.id AS linkId, other.id AS entryId, other.title, type, rationale, createdBy,
       CASE WHEN source = ? THEN 'out' ELSE 'in' END AS direction
     FROM brain_links JOIN brain_entries AS other ON other.id = CASE WHEN source = ? THEN target ELSE source END
     WHERE source = ? OR target = ?`,
    id,
    id,
    id,
    id,
  )
  return {
    entryId: id,
    workspaceId: row.workspaceId,
    title: row.title,
    content: row.content,
    archived: Boolean(row.archived),
    enrichmentStatus: row.enrichmentStatus,
    createdAt: row.createdAt,
    updatedAt: row.updatedAt,
    ...(row.isSourceKept && row.conversationId && { provenance: { conversationId: row.conversationId } }),
    links,
  }
}

export function addEntry(
  services: Services,
  brain: Brain,
  given: { title: string; content: string; conversationId: string | null },
) {
  const { store, realtime, pace } = services
  const now = new Date().toISOString()
  const id = randomUUID()
  store.insert('brain_entries', {
    id,
    brainId: brain.id,
    enrichmentStatus: 'PENDING',
    ...given,
    createdAt: now,
    updatedAt: now,
  })
  realtime.tell(memberIds(store, brain.workspaceId), 'brain:entry_created', {
    brainId: brain.id,
    entryId: id,
    title: given.title,
    entryCount: findBrain(store, brain.id)!.entryCount,
  })
  setTimeout(() => enrichEntry(services, id), 2000 * pace).unref()
  return id
}

/** Links a new entry to the one that is most like it. */
function enrichEntry({ store, realtime }: Services, id: string) {
  if (!store.isOpen()) return
  const entry = store.one<EntryRow>('SELECT * FROM brain_entries WHERE id = ?', id)
  if (!entry) return
  const hits = searchEntries(store, entry.brainId, `${entry.title} ${entry.content}`, 2)
  const closest = hits.find((hit) => hit.entry.id !== id)
  // The other one may have been saved at the same moment, and linked here first.
  const isLinked = readEntry(store, id).links.some(({ entryId }) => entryId === closest?.entry.id)
  if (closest && !isLinked) {
    store.insert('brain_links', {
      id: randomUUID(),
      source: id,
      target: closest.entry.id,
      type: 'RELATED',
      rationale: null,
      createdBy: 'ASSISTANT',
    })
  }
  store.update('brain_entries', id, { enrichmentStatus: 'COMPLETED' })
  const { workspaceId } = findBrain(store, entry.brainId)!
  realtime.tell(memberIds(store, workspaceId), 'brain:entry_enriched', {
    brainId: entry.brainId,
    entryId: id,
  })
}

export function deleteEntry({ store, realtime }: Services, brain: Brain, entryId: string) {
  store.run('DELETE FROM brain_entries WHERE id = ?', entryId)
  realtime.tell(memberIds(store, brain.workspaceId), 'brain:entry_deleted', {
    brainId: brain.id,
    entryId,
    entryCount: findBrain(store, brain.id)!.entryCount,
  })
}

/** A Brain can be linked only to conversations of its own workspace. */
export function requireLinkableBrain(store: Store, brainId: string, workspaceId: string | null, uid: string) {
  const brain = requireBrain(store, brainId, uid)
  if (brain.workspaceId !== workspaceId) throw new ServiceError(404, 'BRAIN_NOT_FOUND')
  return brain
}

export function linkBrain(
  { store, realtime }: Services,
  conversation: ConversationRow,
  brainId: string,
  uid: string,
) {
  const brain = requireLinkableBrain(store, brainId, conversation.workspaceId, uid)
  store.update('conversations', conversation.id, { brainId })
  const payload = { conversationId: conversation.id, brainId }
  realtime.tell(audience(store, conversation), 'conversation:brain_linked', payload)
  return { brainId, workspaceId: brain.workspaceId }
}

export function unlinkBrain(
  { store, realtime }: Services,
  conversation: ConversationRow,
  brain: Brain,
  reason: 'unlinked' | 'brain_deleted',
) {
  store.update('conversations', conversation.id, { brainId: null })
  const payload = { conversationId: conversation.id, reason, brainName: brain.name }
  realtime.tell(audience(store, conversation), 'conversation:brain_unlinked', payload)
}
