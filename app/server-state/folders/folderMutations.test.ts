import type { FoldersUpdatedEvent } from '@api/events'
import type { Folder } from '@api/records'
import { expect, test } from 'vitest'
import { folderQueryKeys } from '../query-keys/folderQueryKeys'
import { minute, permutations } from '../testing/records'
import { mockApi, soon, startSignedInApp, use } from '../testing/signedInApp'
import { useDeleteFolderMutation, useUpdateFolderMutation } from './folderMutations'
import { applyFolderChange } from './folderWriters'

const list = folderQueryKeys.list('sara', 'workspace')
const folder = (id: string, fields: Partial<Folder> = {}): Folder => ({
  id,
  workspaceId: 'workspace',
  name: id,
  iconName: 'folder',
  iconColor: 'blue',
  createdAt: minute(0),
  updatedAt: minute(0),
  ...fields,
})

function startWithFolders() {
  const { queryClient } = startSignedInApp()
  queryClient.setQueryData(list, [folder('work'), folder('home'), folder('travel')])
  const hear = (action: FoldersUpdatedEvent['action'], changed: Folder) =>
    applyFolderChange(queryClient, 'sara', { action, folder: changed })
  return { hear, folders: () => queryClient.getQueryData<Folder[]>(list)! }
}

test('news of a folder lead to the same list in every order', async () => {
  const news = [
    ['CREATED', folder('home')],
    ['UPDATED', folder('home', { name: 'House', updatedAt: minute(2) })],
    ['UPDATED', folder('home', { name: 'Hut', updatedAt: minute(1) })],
    ['DELETED', folder('travel')],
    ['UPDATED', folder('travel', { updatedAt: minute(3) })],
  ] as const
  for (const order of permutations(news)) {
    const { hear, folders } = startWithFolders()
    for (const [action, changed] of order) await hear(action, changed)
    expect(folders().map(({ name }) => name)).toEqual(['work', 'House'])
  }
})

test('a refused change takes back its own fields alone', async () => {
  const { hear, folders } = startWithFolders()
  const answers = mockApi('updateFolder')
  const data = { name: 'House', iconColor: 'red' }
  use(useUpdateFolderMutation).mutate({ folderId: 'home', workspaceId: 'workspace', data })
  await soon()
  expect(folders()[1]).toMatchObject(data)
  await hear('UPDATED', folder('home', { name: 'House', iconColor: 'green', updatedAt: minute(1) }))
  await answers[0]!.reject(new Error('refused'))
  expect(folders()[1]).toMatchObject({ name: 'home', iconColor: 'green' })
})

test('of two names in a row the later one also arrives later', async () => {
  const { folders } = startWithFolders()
  const requests = mockApi('updateFolder')
  for (const name of ['House', 'Hut'])
    use(useUpdateFolderMutation).mutate({ folderId: 'home', workspaceId: 'workspace', data: { name } })
  await soon()
  expect(folders()[1]!.name).toBe('Hut')
  expect(requests).toHaveLength(1)
  await requests[0]!.resolve()
  expect(requests[1]!.sent).toEqual(['home', { name: 'Hut' }])
})

test('a folder that could not be deleted is back in its place, unless somebody else has deleted it', async () => {
  for (const isGone of [false, true]) {
    const { hear, folders } = startWithFolders()
    const answers = mockApi('deleteFolder')
    use(useDeleteFolderMutation).mutate({ folderId: 'home', workspaceId: 'workspace' })
    await soon()
    expect(folders()).toHaveLength(2)
    if (isGone) await hear('DELETED', folder('home'))
    await answers[0]!.reject(new Error('refused'))
    expect(folders().map(({ id }) => id)).toEqual(isGone ? ['work', 'travel'] : ['work', 'home', 'travel'])
  }
})
