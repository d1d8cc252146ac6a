import type { Workspace } from '@api/records'
import { expect, test } from 'vitest'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import { mockApi, startSignedInApp, use } from '../testing/signedInApp'
import { useAcceptInvitationMutation, useRemoveWorkspaceMembersMutation } from './workspaceMutations'

test.each([
  ['ACCEPTED', 'success'],
  ['CANCELLED', 'error'],
])('a refused acceptance of an invitation that is %s is a %s', async (status, outcome) => {
  startSignedInApp()
  const calls = mockApi('acceptInvitation', 'getMyInvitations')
  const acceptance = use(useAcceptInvitationMutation)
  acceptance.mutate({ token: 'mine' })
  await expect.poll(() => calls.length).toBe(1)
  await calls[0]!.reject(new Error('INVITATION_NOT_PENDING'))
  await calls[1]!.resolve([{ token: 'mine', status }])
  await expect.poll(() => acceptance.status.value).toBe(outcome)
})

test('who removes a member stays, also if the response names no members', async () => {
  const { queryClient } = startSignedInApp()
  const members = [{ id: 'm', userId: 'sara', name: 'Sara', role: 'ADMIN' }]
  const workspace = { id: 'w', ownerId: 'mina', members } as Workspace
  queryClient.setQueryData(workspaceQueryKeys.list('sara'), [workspace])
  const calls = mockApi('removeWorkspaceMembers')
  const removal = use(useRemoveWorkspaceMembersMutation)
  removal.mutate({ workspaceId: 'w', data: { memberIds: ['other'] } })
  await expect.poll(() => calls.length).toBe(1)
  await calls[0]!.resolve({ ...workspace, members: [] })
  await expect.poll(() => removal.isSuccess.value).toBe(true)
  expect(queryClient.getQueryData(workspaceQueryKeys.list('sara'))).toEqual([workspace])
})
