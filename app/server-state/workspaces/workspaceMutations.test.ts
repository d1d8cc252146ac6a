import { expect, test } from 'vitest'
import { mockApi, startSignedInApp, use } from '../testing/signedInApp'
import { useAcceptInvitationMutation } from './workspaceMutations'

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
