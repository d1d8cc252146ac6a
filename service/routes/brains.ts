import { randomUUID } from 'node:crypto'
import { ENTRY_LIMITS } from '../../api/entryLimits'
import { operations } from '../../api/operations'
import type { BrainGraph } from '../../api/records'
import { searchEntries } from '../brainSearch'
import {
  BRAIN_COLUMNS,
  type BrainRow,
  deleteEntry,
  findBrain,
  linkBrain,
  readEntry,
  requireBrain,
  requireEntry,
  toBrain,
  unlinkBrain,
} from '../brains'
import { checkName, ifGiven } from '../checkInput'
import { type ConversationRow, findConversation, pageOf, requireConversation } from '../conversations'
import { afterResponse, route, ServiceError, type Services } from '../route'
import { memberIds, requireManager, requireMember } from '../workspaces'

const now = () => new Date().toISOString()

export const routes = [
  route(operations.list, ({ store, user, params: { workspaceId }, query }) => {
    requireMember(store, workspaceId, user.uid)
    const { limit, offset } = pageOf(query, 100)
    const { total } = store.one<{ total: number }>(
      'SELECT count(*) AS total FROM brains WHERE workspaceId = ?',
      workspaceId,
    )!
    const rows = store.all<BrainRow>(
      `SELECT ${BRAIN_COLUMNS} WHERE workspaceId = ? ORDER BY createdAt DESC, id LIMIT ? OFFSET ?`,
      workspaceId,
      limit,
      offset,
    )
    return { brains: rows.map(toBrain), total, hasNextPage: offset + rows.length < total }
  }),
  route(operations.create, ({ user, body, ...services }) => {
    const { store, realtime } = services
    requireManager(store, body.workspaceId, user.uid)
    const id = randomUUID()
    const at = now()
    store.insert('brains', {
      id,
      workspaceId: body.workspaceId,
      name: checkBrainName(services, body.workspaceId, body.name),
      description: checkDescription(body.description),
      createdBy: user.uid,
      createdAt: at,
      updatedAt: at,
    })
    const brain = findBrain(store, id)!
    const { workspaceId, name, description, entryCount, createdAt } = brain
    const payload = { brainId: id, workspaceId, name, description, entryCount, createdAt }
    realtime.tell(memberIds(store, workspaceId), 'brain:created', payload)
    return brain
  }),
  route(operations.update, ({ user, params: { brainId }, body, ...services }) => {
    const { store, realtime } = services
    const { workspaceId } = requireBrain(store, brainId, user.uid)
    requireManager(store, workspaceId, user.uid)
    store.update('brains', brainId, {
      name: ifGiven(body.name, (name) => checkBrainName(services, workspaceId, name, brainId)),
      description: ifGiven(body.description, checkDescription),
      updatedAt: now(),
    })
    const brain = findBrain(store, brainId)!
    const { name, description, digest, entryCount } = brain
    const payload = { brainId, name, description, digest, entryCount }
    realtime.tell(memberIds(store, workspaceId), 'brain:updated', payload)
    return brain
  }),
  route(operations.deleteBrain, ({ user, params: { brainId }, ...services }) => {
    const { store, realtime } = services
    const brain = requireBrain(store, brainId, user.uid)
    requireManager(store, brain.workspaceId, user.uid)
    const linked = store.all<ConversationRow>('SELECT * FROM conversations WHERE brainId = ?', brainId)
    store.run('DELETE FROM brains WHERE id = ?', brainId)
    afterResponse(store, () => {
      const payload = { brainId, workspaceId: brain.workspaceId }
      realtime.tell(memberIds(store, brain.workspaceId), 'brain:deleted', payload)
    })
    for (const conversation of linked) unlinkBrain(services, conversation, brain, 'brain_deleted')
  }),
  route(operations.getBrain, ({ store, user, params }) => requireBrain(store, params.brainId, user.uid)),
  route(operations.getGraph, ({ store, user, params: { brainId } }) => {
    const { workspaceId } = requireBrain(store, brainId, user.uid)
    const nodes = store.all<BrainGraph['nodes'][number]>(
      `SELECT id, title, createdAt,
         (SELECT count(*) FROM brain_links WHERE source = brain_entries.id OR target = brain_entries.id) AS linkCount
       FROM brain_entries WHERE brainId = ? ORDER BY createdAt`,
      brainId,
    )
    const edges = store.all<BrainGraph['edges'][number]>(
      `SELECT brain_links.id, source, target, type FROM brain_links
       JOIN brain_entries ON brain_entries.id = source WHERE brainId = ?`,
      brainId,
    )
    return { workspaceId, nodes, edges }
  }),
  route(operations.searchEntries, ({ store, user, params: { brainId }, query }) => {
    requireBrain(store, brainId, user.uid)
    const hits = searchEntries(store, brainId, query.query ?? '', Math.min(Number(query.limit) || 10, 10))
    return { entries: hits.map(({ entry, snippet }) => ({ entryId: entry.id, snippet })) }
  }),

  route(operations.getEntry, ({ store, user, params: { entryId } }) => {
    requireEntry(store, entryId, user.uid)
    return readEntry(store, entryId)
  }),
  route(operations.updateEntry, ({ store, realtime, user, params: { entryId }, body }) => {
    const { brain, entry: stored } = requireEntry(store, entryId, user.uid)
    requireManager(store, brain.workspaceId, user.uid)
    if (stored.archived) throw new ServiceError(409, 'BRAIN_ENTRY_ARCHIVED')
    store.update('brain_entries', entryId, {
      title: ifGiven(body.title, (title) => checkName(title, ENTRY_LIMITS.title, 'INVALID_INPUTS')),
      content: ifGiven(body.content, checkEntryContent),
      archived: ifGiven(body.archived, Number),
      updatedAt: now(),
    })
    const entry = readEntry(store, entryId)
    const payload = { brainId: brain.id, entryId, title: entry.title }
    realtime.tell(memberIds(store, brain.workspaceId), 'brain:entry_updated', payload)
    return entry
  }),
  route(operations.deleteEntry, ({ user, params: { entryId }, ...services }) => {
    const { brain } = requireEntry(services.store, entryId, user.uid)
    requireManager(services.store, brain.workspaceId, user.uid)
    deleteEntry(services, brain, entryId)
  }),
  route(operations.deleteLink, ({ store, realtime, user, params: { linkId } }) => {
    const link = store.one<{ source: string }>('SELECT source FROM brain_links WHERE id = ?', linkId)
    if (!link) throw new ServiceError(404, 'BRAIN_LINK_NOT_FOUND')
    const { brain } = requireEntry(store, link.source, user.uid)
    requireManager(store, brain.workspaceId, user.uid)
    store.run('DELETE FROM brain_links WHERE id = ?', linkId)
    realtime.tell(memberIds(store, brain.workspaceId), 'brain:link_deleted', { brainId: brain.id, linkId })
  }),

  route(operations.getConversationBrain, ({ store, user, params }) => {
    const { brainId, workspaceId } = requireBrainConversation(store, params.conversationId, user.uid)
    return brainId && workspaceId ? { brainId, workspaceId } : null
  }),
  route(operations.linkBrainToConversation, ({ user, params, body, ...services }) => {
    const conversation = requireBrainConversation(services.store, params.conversationId, user.uid)
    return linkBrain(services, conversation, body.brainId, user.uid)
  }),
  route(operations.unlinkBrainFromConversation, ({ user, params, ...services }) => {
    const conversation = requireBrainConversation(services.store, params.conversationId, user.uid)
    const brain = conversation.brainId && findBrain(services.store, conversation.brainId)
    if (!brain) return null
    unlinkBrain(services, conversation, brain, 'unlinked')
    return { brainId: brain.id, workspaceId: brain.workspaceId }
  }),
]

function requireBrainConversation(store: Services['store'], id: string, uid: string) {
  if (!findConversation(store, id)) throw new ServiceError(404, 'BRAIN_CONVERSATION_NOT_FOUND')
  return requireConversation(store, id, uid)
}

function checkBrainName({ store }: Services, workspaceId: string, given: string, ownId = '') {
  const name = checkName(given, 80, 'BRAIN_NAME_INVALID')
  const taken = store.one(
    'SELECT id FROM brains WHERE workspaceId = ? AND lower(name) = lower(?) AND id != ?',
    workspaceId,
    name,
    ownId,
  )
  if (taken) throw new ServiceError(409, 'BRAIN_NAME_ALREADY_EXISTS')
  return name
}

function checkDescription(given: string | null | undefined) {
  const description = given ? String(given).trim() || null : null
  if (description && description.length > 1000) throw new ServiceError(422, 'BRAIN_DESCRIPTION_INVALID')
  return description
}

/** Kept as typed: in Markdown, blanks and line breaks at the ends mean something. */
function checkEntryContent(given: unknown) {
  if (typeof given !== 'string' || !given.trim()) throw new ServiceError(422, 'INVALID_INPUTS')
  if (given.length > ENTRY_LIMITS.content) throw new ServiceError(422, 'TEXT_TOO_LONG')
  return given
}
