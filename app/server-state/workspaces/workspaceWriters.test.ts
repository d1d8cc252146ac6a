import type { Workspace, WorkspaceMember } from '@api/records'
import { expect, test } from 'vitest'
import { workspaceQueryKeys } from '../query-keys/workspaceQueryKeys'
import { minute, permutations } from '../testing/records'
import { mockApi, soon, startSignedInApp, use } from '../testing/signedInApp'
import { useWorkspaceQuery } from './workspaceQueries'
import { applyIncomingWorkspace } from './workspaceWriters'

const list = workspaceQueryKeys.list('sara')
const member = (userId: string, name: string): WorkspaceMember => ({
  id: `membership-${userId}`,
  userId,
  name,
  role: 'MEMBER',
})
const workspace = (fields: Partial<Workspace> = {}): Workspace => ({
  id: 'studio',
  name: 'Studio',
  ownerId: 'sara',
  enabled: true,
  creditUsage: 'OWNER_CREDIT',
  whiteList: [],
  members: [member('sara', 'Sara'), member('omid', 'Omid')],
  createdAt: minute(0),
  updatedAt: minute(0),
  ...fields,
})

function start() {
  const { queryClient } = startSignedInApp()
  queryClient.setQueryData(list, [workspace(), workspace({ id: 'home' })])
  const hear = (fields: Partial<Workspace>) => applyIncomingWorkspace(queryClient, 'sara', workspace(fields))
  return { queryClient, hear, shown: () => queryClient.getQueryData<Workspace[]>(list)![0]! }
}

test('the latest copy of a workspace stays, in whatever order the copies come', async () => {
  const copies = [1, 2, 3].map((at) => ({ name: `Studio ${at}`, updatedAt: minute(at) }))
  for (const order of permutations(copies)) {
    const { hear, shown, queryClient } = start()
    for (const copy of order) await hear(copy)
    expect(shown().name).toBe('Studio 3')
    await queryClient.fetchQuery({ queryKey: list, queryFn: () => [workspace(copies[0])] })
    expect(shown().name).toBe('Studio 3')
  }
})

test('a list that is read later knows better who the members are', async () => {
  const { hear, shown, queryClient } = start()
  await hear({ updatedAt: minute(1) })
  const read = workspace({ updatedAt: minute(1), members: [member('sara', 'Sara')] })
  await queryClient.fetchQuery({ queryKey: list, queryFn: () => [read] })
  expect(shown().members).toHaveLength(1)
})

test('a workspace that begins as its entry in the list is read at once', async () => {
  start()
  const answers = mockApi('getWorkspaceById')
  const { data } = use(() => useWorkspaceQuery('studio'))
  expect(data.value?.name).toBe('Studio')
  await soon()
  await answers[0]!.resolve(workspace({ name: 'Atelier' }))
  expect(data.value?.name).toBe('Atelier')
})

test('known names of members survive placeholders and a list without members', async () => {
  const { hear, shown } = start()
  const members = [member('omid', 'user-omid'), member('sara', 'sara'), member('lea', 'Lea')]
  await hear({ updatedAt: minute(1), members })
  expect(shown().members.map(({ name }) => name)).toEqual(['Omid', 'Sara', 'Lea'])
  await hear({ updatedAt: minute(2), members: [] })
  expect(shown().members).toHaveLength(3)
})
