/*
 * Checks how refused requests become lost access, first through the two pure functions and then
 * through the reconciler of a signed-in app. The reconciler tests start from the same cache: the
 * workspace list, one selected conversation, its sidebar page and two folder lists. `onService`
 * stands for what the service lists, so changing it makes a workspace vanish at the next fetch of
 * the list. Results are read from the cache, the selection and the notice spies.
 */
import { ClientError } from '@api/ClientError'
import type { Folder, Workspace } from '@api/records'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { useSelectedConversation } from '../conversations/useSelectedConversation'
import { useDeleteFolderMutation } from '../folders/folderMutations'
import { type NoticeBoard, showNoticesOn } from '../notices/noticeBoard'
import { brainQueryKeys } from '../query-keys/brainQueryKeys'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import { isOwnDeletion } from '../removal/ownDeletions'
import { conversation } from '../testing/records'
import { mockApi, soon, startSignedInApp, use } from '../testing/signedInApp'
import { useLeaveWorkspaceMutation } from '../workspaces/workspaceMutations'
import { accessScopeOf, classifyAccessError } from './accessErrors'

const refusal = (status: number, message = 'no', code?: string) =>
  new ClientError('http', message, { status, code })

// The rows cover a listed code in the message, one in the code field, an unlisted code and no code
// at all. The last three carry a listed code as their text but fail on the status, the kind or the
// error's type.
test.each([
  [refusal(403, 'USER_NOT_IN_WORKSPACE'), 'workspace'],
  [refusal(404, 'Gone', 'CONVERSATION_NOT_FOUND'), 'conversation'],
  [refusal(403, 'Forbidden', 'FORBIDDEN'), 'unknown'],
  [refusal(403, 'http-403'), null],
  [refusal(500, 'WORKSPACE_NOT_FOUND'), null],
  [new ClientError('network', 'WORKSPACE_NOT_FOUND'), null],
  [new Error('WORKSPACE_NOT_FOUND'), null],
])('%o tells of lost access: %s', (error, kind) => {
  expect(classifyAccessError(error)).toBe(kind)
})

const uid = 'sara'
const workspace = { kind: 'workspace', uid, workspaceId: 'w' }
const anyWorkspace = { kind: 'workspace', uid, workspaceId: undefined }
const lostConversation = { kind: 'conversation', uid, conversationId: 'c' }

// The three columns are the scopes for the error kinds `workspace`, `conversation` and `unknown`,
// in that order. A message history shows the difference: its key holds both ids, and `unknown`
// picks the conversation.
test.each([
  [workspaceQueryKeys.list(uid), null, null, null],
  [workspaceQueryKeys.detail(uid, 'w'), workspace, null, workspace],
  [conversationQueryKeys.detail(uid, 'c'), anyWorkspace, lostConversation, lostConversation],
  [conversationQueryKeys.sidebar(uid, 'w'), workspace, null, workspace],
  [conversationQueryKeys.folder(uid, 'f'), anyWorkspace, null, { kind: 'folder', uid, folderId: 'f' }],
  [messageQueryKeys.history(uid, 'w', 'c'), workspace, lostConversation, lostConversation],
  [folderQueryKeys.list(uid, 'w'), workspace, null, workspace],
  [brainQueryKeys.attachment(uid, 'c'), anyWorkspace, lostConversation, lostConversation],
  [brainQueryKeys.graph(uid, 'b'), null, null, null],
])('a refused %o stands for what was lost', (queryKey, ofWorkspace, ofConversation, unknown) => {
  expect(accessScopeOf(queryKey, 'workspace')).toEqual(ofWorkspace)
  expect(accessScopeOf(queryKey, 'conversation')).toEqual(ofConversation)
  expect(accessScopeOf(queryKey, 'unknown')).toEqual(unknown)
})

describe('the reconciler', () => {
  const list = workspaceQueryKeys.list(uid)
  const detail = conversationQueryKeys.detail(uid, 'conversation')
  const sidebar = conversationQueryKeys.sidebar(uid, 'workspace')
  const { selectedConversationId, setSelectedConversationId } = useSelectedConversation()
  let app: ReturnType<typeof startSignedInApp>
  let notices: Pick<NoticeBoard, 'workspaceLost' | 'conversationLost'>
  let onService: string[]

  beforeEach(async () => {
    app = startSignedInApp()
    notices = { workspaceLost: vi.fn(), conversationLost: vi.fn() }
    showNoticesOn(notices as NoticeBoard)
    // The query function reads this variable at each call, so a test that assigns a new list
    // changes the next fetch, not the data already cached.
    onService = ['workspace', 'other']
    const queryFn = async () => onService.map((id) => ({ id }) as Workspace)
    // Fetched and not merely set, so that the query keeps its function and can be fetched again.
    await app.queryClient.fetchQuery({ queryKey: list, queryFn })
    app.queryClient.setQueryData(detail, conversation())
    app.queryClient.setQueryData(sidebar, {
      pages: [{ conversations: [conversation()], totalPages: 1 }],
      pageParams: [1],
    })
    app.queryClient.setQueryData(folderQueryKeys.list(uid, 'workspace'), [] satisfies Folder[])
    app.queryClient.setQueryData(folderQueryKeys.list(uid, 'other'), [] satisfies Folder[])
    setSelectedConversationId('conversation')
  })

  const cached = () =>
    app.queryClient
      .getQueryCache()
      .getAll()
      .map(({ queryKey }) => queryKey)

  test('drops a workspace that the service no longer lists, tells of it once and leaves its conversation', async () => {
    onService = ['other']
    // Two reports at once, as when several queries are refused together. The single notice and the
    // single leave below show that they are handled as one loss.
    await Promise.all([
      app.accessLoss.handleWorkspaceAccessLost(uid, 'workspace'),
      app.accessLoss.handleWorkspaceAccessLost(uid, 'workspace'),
    ])
    // Of the five cached queries only the list and the other workspace's folders remain; the
    // conversation's detail, the sidebar and the lost workspace's folders are gone.
    expect(cached()).toEqual([list, folderQueryKeys.list(uid, 'other')])
    expect(notices.workspaceLost).toHaveBeenCalledOnce()
    expect(selectedConversationId.value).toBeNull()
    expect(app.leaveConversation.times).toBe(1)
  })

  test('keeps a conversation for which a query once named the lost workspace', async () => {
    const queryKey = messageQueryKeys.history(uid, 'other', 'conversation')
    // `build` adds a query without data and without a fetch, which is enough for a key that names
    // `other` beside the conversation.
    app.queryClient.getQueryCache().build(app.queryClient, { queryKey })
    onService = ['workspace']
    await app.accessLoss.handleWorkspaceAccessLost(uid, 'other')
    expect(selectedConversationId.value).toBe('conversation')
  })

  test('does nothing when the workspace is still listed', async () => {
    await app.accessLoss.handleWorkspaceAccessLost(uid, 'workspace')
    expect(cached()).toHaveLength(5)
    expect(notices.workspaceLost).not.toHaveBeenCalled()
  })

  test('takes a sign-out in the middle for no loss', async () => {
    const checking = app.accessLoss.handleWorkspaceAccessLost(uid)
    // Runs while the check is still waiting for the list. A list that is absent must not be read
    // as one without workspaces.
    app.queryClient.removeQueries({ queryKey: workspaceQueryKeys.byUser(uid) })
    await checking
    expect(notices.workspaceLost).not.toHaveBeenCalled()
    expect(selectedConversationId.value).toBe('conversation')
  })

  test('keeps silent about a workspace that the person leaves, even when the event comes first', async () => {
    const answers = mockApi('leaveWorkspace')
    use(useLeaveWorkspaceMutation).mutate('workspace')
    await soon()
    onService = ['other']
    // The event arrives while the request to leave is still unanswered; its answer follows on the
    // next line.
    await app.accessLoss.handleWorkspaceAccessLost(uid, 'workspace')
    await answers[0]!.resolve()
    expect(app.queryClient.getQueryData(list)).toEqual([{ id: 'other' }])
    expect(notices.workspaceLost).not.toHaveBeenCalled()
    expect(selectedConversationId.value).toBeNull()
  })

  test('tells of a lost conversation only when it is open', async () => {
    // The detail now names another workspace than the sidebar's key does, yet the conversation
    // must disappear from both.
    app.queryClient.setQueryData(detail, conversation({ parentId: 'folder', workspaceId: 'other' }))
    await app.accessLoss.onQueryCacheError(refusal(404, 'CONVERSATION_NOT_FOUND'), { queryKey: detail })
    expect(notices.conversationLost).toHaveBeenCalledOnce()
    expect(app.queryClient.getQueryData(detail)).toBeUndefined()
    expect(app.queryClient.getQueryData(sidebar)).toMatchObject({ pages: [{ conversations: [] }] })
    await app.accessLoss.handleConversationAccessLost(uid, 'another')
    expect(notices.conversationLost).toHaveBeenCalledOnce()
  })

  test('keeps silent about a conversation that goes with a folder deleted here', async () => {
    // The parent folder is what ties this conversation to the deletion below.
    app.queryClient.setQueryData(detail, conversation({ parentId: 'own-folder' }))
    const answers = mockApi('deleteFolder')
    use(useDeleteFolderMutation).mutate({ folderId: 'own-folder', workspaceId: 'workspace' })
    await soon()
    await app.accessLoss.handleConversationAccessLost(uid, 'conversation')
    await answers[0]!.resolve()
    expect(selectedConversationId.value).toBeNull()
    expect(notices.conversationLost).not.toHaveBeenCalled()
  })

  test('keeps silent about a workspace that the person leaves in another window', async () => {
    // With the module registry reset, the import yields a second instance with its own state, as
    // another window would have. The `isOwnDeletion` imported at the top still belongs to the
    // first.
    vi.resetModules()
    const otherWindow = await import('../removal/ownDeletions')
    otherWindow.markOwnDeletion('other')
    onService = ['workspace']
    // The mark reaches the first instance asynchronously, so the test waits for it before
    // reporting the loss; an earlier report could still raise the notice.
    await vi.waitFor(() => expect(isOwnDeletion('other')).toBe(true))
    await app.accessLoss.handleWorkspaceAccessLost(uid, 'other')
    expect(app.queryClient.getQueryData(list)).toEqual([{ id: 'workspace' }])
    expect(notices.workspaceLost).not.toHaveBeenCalled()
  })
})
