import type { OmbrixClient } from '@api/client'
import { expect, test } from 'vitest'
import { provideService } from '@/foundation/runtime/services'
import { startTestService } from '../../../service/testing/startTestService'
import { useBrainListQuery } from '../brain/brainQueries'
import { flattenConversationPages } from '../conversations/conversationPages'
import { useSidebarConversationsQuery } from '../conversations/conversationQueries'
import { useFoldersQuery } from '../folders/folderQueries'
import { useAccessibleModelsQuery } from '../models/modelQueries'
import { type NoticeBoard, showNoticesOn } from '../notices/noticeBoard'
import { openWindow } from '../testing/openWindow'
import { startSignedInApp, use } from '../testing/signedInApp'
import { useMyInvitationsQuery, useWorkspaceListQuery } from '../workspaces/workspaceQueries'

const LISTS = ['getConversationsForSidebar', 'getAllFoldersInWorkspace']

/** Omid has a workspace and a conversation; Sara's window is open and shows all that she may see. */
async function start() {
  const service = await startTestService()
  const omid = service.as('omid')
  const [workspace] = await omid.getAllWorkspaces()
  const workspaceId = workspace!.id
  const events = await service.listen('omid')
  const { conversation } = await omid.createMessageAskingAI({
    workspaceId,
    conversationId: null,
    folderId: null,
    content: 'Why is the sky blue?',
    askFrom: 'AUTO',
    trackingId: 'first',
  })
  await events.until('conversation:status_changed', ({ status }) => status === 'IDLE')

  startSignedInApp()
  const notices: string[] = []
  const board = new Proxy({}, { get: (_, name) => () => notices.push(String(name)) })
  showNoticesOn(board as NoticeBoard)
  const window = openWindow(service, 'sara', workspaceId)
  const reads: string[] = []
  const api = new Proxy(window.api, {
    get: (client, name: keyof OmbrixClient) => {
      if (LISTS.includes(name)) reads.push(name)
      return client[name]
    },
  })
  provideService('$queryClient', window.queryClient)
  provideService('$api', api)
  const screen = use(() => {
    const lists = [
      useSidebarConversationsQuery(workspaceId),
      useFoldersQuery(workspaceId),
      useBrainListQuery(workspaceId),
      useAccessibleModelsQuery(workspaceId),
    ] as const
    const [conversations, folders, brains, models] = lists
    const workspaces = useWorkspaceListQuery()
    return {
      workspaces: workspaces.data,
      readWorkspaces: workspaces.refetch,
      invitations: useMyInvitationsQuery().data,
      conversations: conversations.data,
      folders: folders.data,
      brains: brains.data,
      models: models.data,
      readAll: () => Promise.all(lists.map(({ refetch }) => refetch())),
    }
  })
  await expect.poll(() => window.connection.status.value).toBe('connected')

  /** Returns what accepts. */
  async function inviteSara() {
    await omid.issueInvitation({ workspaceId, email: 'sara@example.org' })
    await expect.poll(() => screen.invitations.value).toMatchObject([{ workspaceId, status: 'PENDING' }])
    return () => window.api.acceptInvitation({ token: screen.invitations.value![0]!.token })
  }
  return {
    omid,
    inviteSara,
    connection: window.connection,
    workspaceId,
    conversationId: conversation.id,
    screen,
    reads,
    notices,
  }
}

test('an invited person sees what others do as they do it, and nothing once they are removed', async () => {
  const { omid, inviteSara, workspaceId, conversationId, screen, reads, notices } = await start()
  const listed = () => screen.workspaces.value?.map(({ id }) => id)
  await expect.poll(listed).toHaveLength(1)

  const accept = await inviteSara()
  expect(notices).toEqual(['workspaceInvitation'])
  await accept()
  await expect.poll(listed).toContain(workspaceId)

  await screen.readAll()
  reads.length = 0
  await omid.updateConversation(conversationId, { title: 'Blue' })
  await omid.prioritizeConversation(conversationId)
  const folder = await omid.createFolder({
    workspaceId,
    name: 'Physics',
    iconName: 'icon-[solar--folder-bold]',
    iconColor: '#3B82F6',
  })
  await omid.updateFolder(folder.id, { name: 'Optics' })
  const brain = await omid.create({ workspaceId, name: 'Light' })
  await omid.update(brain.id, { name: 'Colours' })
  await expect
    .poll(() => ({
      conversations: flattenConversationPages(screen.conversations.value),
      folders: screen.folders.value,
      brains: screen.brains.value?.pages[0]?.brains,
    }))
    .toMatchObject({
      conversations: [{ title: 'Blue', isPinned: true }],
      folders: [{ name: 'Optics' }],
      brains: [{ name: 'Colours' }],
    })
  expect(reads).toEqual([])

  await omid.moveConversationToFolder({ conversationId, folderId: folder.id })
  await expect.poll(() => flattenConversationPages(screen.conversations.value)).toEqual([])

  const { members } = await omid.getWorkspaceById(workspaceId)
  const membership = members.find(({ userId }) => userId === 'sara')!
  await omid.removeWorkspaceMembers(workspaceId, { memberIds: [membership.id] })
  await expect.poll(listed).not.toContain(workspaceId)
  await expect.poll(() => notices).toEqual(['workspaceInvitation', 'workspaceLost'])
})

test('after a lost connection the lists catch up, and say what was lost meanwhile', async () => {
  const { omid, inviteSara, connection, workspaceId, conversationId, screen, notices } = await start()
  const accept = await inviteSara()
  await accept()
  await screen.readAll()
  const { members } = await omid.getWorkspaceById(workspaceId)
  const [model] = await omid.getAllModelsHttp()

  async function whileAway(work: () => Promise<unknown>) {
    connection.disconnect()
    await expect.poll(() => connection.status.value).toBe('disconnected')
    await work()
    connection.connect()
  }
  await whileAway(async () => {
    await omid.createFolder({
      workspaceId,
      name: 'Physics',
      iconName: 'icon-[solar--folder-bold]',
      iconColor: '#3B82F6',
    })
    await omid.updateConversation(conversationId, { title: 'Blue' })
    await omid.updateWorkspace(workspaceId, { whiteList: [model!.id] })
  })
  await expect.poll(() => screen.folders.value).toMatchObject([{ name: 'Physics' }])
  await expect
    .poll(() => flattenConversationPages(screen.conversations.value))
    .toMatchObject([{ title: 'Blue' }])
  await expect.poll(() => screen.models.value).toEqual([{ modelName: model!.name }])

  const memberIds = members.filter(({ userId }) => userId === 'sara').map(({ id }) => id)
  await whileAway(async () => {
    await omid.removeWorkspaceMembers(workspaceId, { memberIds })
    // As a window does that is shown again.
    await screen.readWorkspaces()
  })
  await expect.poll(() => notices).toContain('workspaceLost')
  expect(screen.workspaces.value?.map(({ id }) => id)).not.toContain(workspaceId)
})
