import { expect, it } from 'vitest'
import type { ClientError } from '../../api/ClientError'
import type { OmbrixClient } from '../../api/client'
import { startTestService } from '../testing/startTestService'

/** Creates records of Mina that others must not access. */
async function start() {
  const service = await startTestService()
  const mina = service.as('mina')
  const [workspace] = await mina.getAllWorkspaces()
  const workspaceId = workspace!.id
  const look = { iconName: 'icon-[solar--folder-bold]', iconColor: '#F97316' }
  const folder = await mina.createFolder({ workspaceId, name: 'Plans', ...look })
  const brain = await mina.create({ workspaceId, name: 'Notes' })
  const question = {
    workspaceId,
    folderId: folder.id,
    askFrom: 'AUTO',
    trackingId: 't',
    content: 'demo:remember this',
  }
  const window = await service.listen('mina')
  const sent = await mina.createMessageAskingAI({ ...question, conversationId: null, brainId: brain.id })
  const { entryId } = await window.until('brain:entry_created')
  return {
    ...service,
    mina,
    workspaceId,
    folderId: folder.id,
    brainId: brain.id,
    entryId,
    conversationId: sent.conversation.id,
    messageId: sent.userMessage.id,
  }
}

type Owned = Awaited<ReturnType<typeof start>>
type Try = (client: OmbrixClient, owned: Owned) => Promise<unknown>

const READING: Record<string, Try> = {
  getWorkspaceById: (client, { workspaceId }) => client.getWorkspaceById(workspaceId),
  getWorkspacePreview: (client, { workspaceId }) => client.getWorkspacePreview(workspaceId),
  getConversationsForSidebar: (client, { workspaceId }) =>
    client.getConversationsForSidebar(workspaceId, { page: 1, limit: 30 }),
  getConversationsInFolder: (client, { folderId }) =>
    client.getConversationsInFolder(folderId, { page: 1, limit: 30 }),
  searchConversations: (client, { workspaceId }) => client.searchConversations(workspaceId, { keyword: 'a' }),
  getSingleConversation: (client, { conversationId }) => client.getSingleConversation(conversationId),
  getMessages: (client, { workspaceId, conversationId }) =>
    client.getMessages(workspaceId, conversationId, { limit: 30 }),
  exportConversation: (client, { conversationId }) =>
    client.exportConversation({ conversationId, format: 'json' }),
  downloadMessageExport: (client, { conversationId, messageId }) =>
    client.downloadMessageExport(conversationId, messageId, { format: 'html' }),
  getAllFoldersInWorkspace: (client, { workspaceId }) => client.getAllFoldersInWorkspace(workspaceId),
  getAccessibleModelsForMe: (client, { workspaceId }) => client.getAccessibleModelsForMe(workspaceId),
  list: (client, { workspaceId }) => client.list(workspaceId, { page: 1, limit: 100 }),
  getBrain: (client, { brainId }) => client.getBrain(brainId),
  getGraph: (client, { brainId }) => client.getGraph(brainId),
  getEntry: (client, { entryId }) => client.getEntry(entryId),
  searchEntries: (client, { brainId }) => client.searchEntries(brainId, { query: 'this', limit: 10 }),
  getConversationBrain: (client, { conversationId }) => client.getConversationBrain(conversationId),
}

const MANAGING: Record<string, Try> = {
  updateWorkspace: (client, { workspaceId }) => client.updateWorkspace(workspaceId, { name: 'Mine now' }),
  getAllInvitations: (client, { workspaceId }) => client.getAllInvitations(workspaceId),
  issueInvitation: (client, { workspaceId }) => client.issueInvitation({ email: 'a@b.example', workspaceId }),
  changeMemberRole: (client, { workspaceId }) =>
    client.changeMemberRole(workspaceId, { targetUserId: 'omid', role: 'ADMIN' }),
  removeWorkspaceMembers: (client, { workspaceId }) =>
    client.removeWorkspaceMembers(workspaceId, { memberIds: [] }),
  createFolder: (client, { workspaceId }) =>
    client.createFolder({ workspaceId, name: 'x', iconName: 'x', iconColor: 'x' }),
  updateFolder: (client, { folderId }) => client.updateFolder(folderId, { name: 'x' }),
  deleteFolder: (client, { folderId }) => client.deleteFolder(folderId),
  create: (client, { workspaceId }) => client.create({ workspaceId, name: 'x' }),
  update: (client, { brainId }) => client.update(brainId, { name: 'x' }),
  deleteBrain: (client, { brainId }) => client.deleteBrain(brainId),
  updateEntry: (client, { entryId }) => client.updateEntry(entryId, { title: 'x' }),
  deleteEntry: (client, { entryId }) => client.deleteEntry(entryId),
  createConversationShare: (client, { conversationId }) => client.createConversationShare(conversationId),
  prioritizeConversation: (client, { conversationId }) => client.prioritizeConversation(conversationId),
  deleteConversation: (client, { conversationId }) => client.deleteConversation(conversationId),
  deleteMessage: (client, { messageId }) => client.deleteMessage(messageId),
  deleteWorkspace: (client, { workspaceId }) => client.deleteWorkspace(workspaceId),
}

const WRITING: Record<string, Try> = {
  updateConversation: (client, { conversationId }) =>
    client.updateConversation(conversationId, { title: 'x' }),
  moveConversationToFolder: (client, { conversationId, folderId }) =>
    client.moveConversationToFolder({ conversationId, folderId }),
  removeConversationFromFolder: (client, { conversationId }) =>
    client.removeConversationFromFolder(conversationId),
  createMessage: (client, { conversationId }) =>
    client.createMessage({ conversationId, content: 'x', trackingId: 'x' }),
  stopStream: (client, { conversationId }) => client.stopStream(conversationId),
  linkBrainToConversation: (client, { conversationId, brainId }) =>
    client.linkBrainToConversation(conversationId, { brainId }),
  unlinkBrainFromConversation: (client, { conversationId }) =>
    client.unlinkBrainFromConversation(conversationId),
}

async function refusals(tries: Record<string, Try>, client: OmbrixClient, owned: Owned) {
  const outcomes = Object.entries(tries).map(async ([name, attempt]) => {
    const status = await attempt(client, owned).then(
      () => 'allowed',
      (error: ClientError) => error.status,
    )
    return [name, status] as const
  })
  return Object.fromEntries(await Promise.all(outcomes))
}

const allOf = (tries: object, outcome: unknown) =>
  Object.fromEntries(Object.keys(tries).map((name) => [name, outcome]))

it('keeps strangers out of everything, and members out of what managers do', async () => {
  const owned = await start()
  const omid = owned.as('omid')
  const everything = { ...READING, ...MANAGING, ...WRITING }
  expect(await refusals(everything, omid, owned)).toEqual(allOf(everything, 403))
  expect(await refusals(everything, owned.as('nobody'), owned)).toEqual(allOf(everything, 401))

  await owned.mina.issueInvitation({ email: 'omid@example.org', workspaceId: owned.workspaceId })
  const [invitation] = await omid.getMyInvitations()
  await expect(owned.as('sara').acceptInvitation({ token: invitation!.token })).rejects.toMatchObject({
    status: 404,
  })
  await omid.acceptInvitation({ token: invitation!.token })

  expect(await refusals(MANAGING, omid, owned)).toEqual(allOf(MANAGING, 403))
  expect(await refusals(READING, omid, owned)).toEqual(allOf(READING, 'allowed'))
  expect(await refusals(WRITING, omid, owned)).toEqual(allOf(WRITING, 'allowed'))

  // A model deletes no memory for somebody who couldn't.
  const { workspaceId, conversationId, brainId, entryId } = owned
  const question = { workspaceId, conversationId, brainId, folderId: null, askFrom: 'AUTO', trackingId: 'x' }
  const window = await owned.listen('omid')
  await omid.createMessageAskingAI({ ...question, content: 'demo:forget it' })
  await window.until('conversation:stream_ended')
  expect(await omid.getEntry(entryId)).toMatchObject({ entryId })
})

it('tells a removed member and the others, and lets the removed one follow nothing more', async () => {
  const { mina, as, listen, workspaceId, conversationId } = await start()
  await mina.issueInvitation({ email: 'omid@example.org', workspaceId })
  const [invitation] = await as('omid').getMyInvitations()
  await as('omid').acceptInvitation({ token: invitation!.token })
  const [ours, theirs] = [await listen('mina'), await listen('omid')]
  ours.socket.emit('conversation:join', { conversationId })
  theirs.socket.emit('conversation:join', { conversationId })
  await ours.until('conversation:user_joined', ({ userId }) => userId === 'omid')

  await as('omid').updateCurrentUser({ name: 'Omid the Second' })
  await ours.until('workspace:members_updated')
  ours.forget()
  const { members } = await mina.getWorkspaceById(workspaceId)
  expect(members.map(({ name }) => name)).toContain('Omid the Second')
  const memberIds = members.filter(({ userId }) => userId === 'omid').map(({ id }) => id)
  expect((await mina.removeWorkspaceMembers(workspaceId, { memberIds })).members).toHaveLength(1)
  await theirs.until('workspace:access_revoked')
  await ours.until('conversation:user_left', ({ userId }) => userId === 'omid')
  await ours.until('workspace:members_updated')
  theirs.forget()
  ours.socket.emit('conversation:typing', { conversationId })
  await mina.createMessage({ conversationId, content: 'between us', trackingId: 'x' })
  await ours.until('conversation:message', ({ message }) => message.content === 'between us')
  theirs.socket.emit('conversation:join', { conversationId })
  expect(await theirs.until('error')).toEqual({ message: 'USER_NOT_IN_WORKSPACE' })
  expect(theirs.events.filter(({ name }) => name === 'conversation:typing')).toEqual([])
})
