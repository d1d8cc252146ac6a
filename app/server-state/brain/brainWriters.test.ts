import type { Brain, BrainEntry, BrainGraph, BrainListPage } from '@api/records'
import type { InfiniteData } from '@tanstack/vue-query'
import { beforeEach, describe, expect, test } from 'vitest'
import { brainQueryKeys } from '../query-keys/brainQueryKeys'
import { minute, permutations } from '../testing/records'
import { startSignedInApp } from '../testing/signedInApp'
import {
  applyBrainCreated,
  applyBrainDeleted,
  applyBrainEntryCreated,
  applyBrainEntryDeleted,
  applyBrainLinkDeleted,
  applyBrainUpdated,
  applyConversationBrainUnlinked,
} from './brainWriters'

const list = brainQueryKeys.list('sara', 'workspace')
const graph = brainQueryKeys.graph('sara', 'atlas')
const brain = (id: string, fields: Partial<Brain> = {}): Brain => ({
  id,
  workspaceId: 'workspace',
  name: id,
  description: null,
  digest: null,
  entryCount: 0,
  status: 'ACTIVE',
  createdAt: minute(0),
  updatedAt: minute(0),
  ...fields,
})

let app: ReturnType<typeof startSignedInApp>
const start = () => {
  app = startSignedInApp()
  const page = { brains: [brain('atlas')], total: 101, hasNextPage: true }
  app.queryClient.setQueryData(list, { pages: [page], pageParams: [1] })
}
const listed = () => {
  const { brains, total } = app.queryClient.getQueryData<InfiniteData<BrainListPage>>(list)!.pages[0]!
  return { ids: brains.map(({ id }) => id), total }
}
beforeEach(start)

test('a Brain is counted once, though answers and events tell of it twice and in any order', async () => {
  const created = () => applyBrainCreated(app.queryClient, 'sara', brain('new'))
  const deleted = (brainId: string) => () =>
    applyBrainDeleted(app.queryClient, 'sara', { brainId, workspaceId: 'workspace' })
  const news = [created, created, deleted('atlas'), deleted('atlas'), deleted('beyond-the-first-page')]
  for (const order of permutations(news)) {
    start()
    for (const tell of order) await tell()
    expect(listed()).toEqual({ ids: ['new'], total: 100 })
  }
})

test('a Brain that was deleted does not come back with a late answer', async () => {
  const gone = { brainId: 'atlas', workspaceId: 'workspace' }
  await applyBrainDeleted(app.queryClient, 'sara', gone)
  await applyBrainCreated(app.queryClient, 'sara', brain('atlas'))
  expect(listed()).toEqual({ ids: [], total: 100 })
})

test('a complete list that was read after a deletion does not count it again', async () => {
  const page = { brains: [brain('atlas')], total: 1, hasNextPage: false }
  app.queryClient.setQueryData(list, { pages: [page], pageParams: [1] })
  const gone = { brainId: 'gone', workspaceId: 'workspace' }
  await applyBrainDeleted(app.queryClient, 'sara', gone)
  expect(listed()).toEqual({ ids: ['atlas'], total: 1 })
})

test('changes reach every copy of a Brain', async () => {
  const detail = brainQueryKeys.detail('sara', 'atlas')
  app.queryClient.setQueryData(detail, brain('atlas', { createdBy: 'sara' }))
  const fields = { name: 'Maps', description: 'Of the world', digest: null, entryCount: 7 }
  await applyBrainUpdated(app.queryClient, 'sara', { brainId: 'atlas', ...fields })
  expect(app.queryClient.getQueryData(detail)).toMatchObject({ ...fields, createdBy: 'sara' })
  expect(app.queryClient.getQueryData<InfiniteData<BrainListPage>>(list)!.pages[0]!.brains).toMatchObject([
    fields,
  ])
})

describe('the graph', () => {
  const node = (id: string, linkCount: number) => ({ id, title: id, linkCount, createdAt: minute(0) })
  const edge = (id: string, source: string, target: string) => ({ id, source, target, type: 'RELATED' })
  const counts = () =>
    app.queryClient.getQueryData<BrainGraph>(graph)!.nodes.map(({ id, linkCount }) => `${id} ${linkCount}`)

  beforeEach(() => {
    app.queryClient.setQueryData<BrainGraph>(graph, {
      nodes: [node('a', 4), node('b', 2), node('c', 0)],
      edges: [edge('ab', 'a', 'b'), edge('ba', 'b', 'a'), edge('aa', 'a', 'a'), edge('ac', 'a', 'c')],
    })
  })

  test('loses an entry with its links, once', async () => {
    const entry = { brainId: 'atlas', entryId: 'a' }
    await applyBrainEntryDeleted(app.queryClient, 'sara', entry)
    await applyBrainEntryDeleted(app.queryClient, 'sara', entry)
    expect(counts()).toEqual(['b 0', 'c 0'])
  })

  test('loses a link, which counts once for an entry linked to itself', () => {
    for (const linkId of ['aa', 'aa', 'ab', 'unknown'])
      applyBrainLinkDeleted(app.queryClient, 'sara', { brainId: 'atlas', linkId })
    expect(counts()).toEqual(['a 2', 'b 1', 'c 0'])
  })

  test('gains an entry once', async () => {
    const entry = { brainId: 'atlas', entryId: 'd', title: 'd', entryCount: 4 }
    await applyBrainEntryCreated(app.queryClient, 'sara', entry)
    await applyBrainEntryCreated(app.queryClient, 'sara', entry)
    expect(counts()).toHaveLength(4)
  })
})

test('other entries lose their links to a deleted one', async () => {
  const link = (linkId: string, entryId: string) => ({ linkId, entryId }) as BrainEntry['links'][number]
  const other = brainQueryKeys.entry('sara', 'b')
  app.queryClient.setQueryData(other, { entryId: 'b', links: [link('1', 'a'), link('2', 'c')] })
  const entry = { brainId: 'atlas', entryId: 'a' }
  await applyBrainEntryDeleted(app.queryClient, 'sara', entry)
  expect(app.queryClient.getQueryData<BrainEntry>(other)?.links).toEqual([link('2', 'c')])
})

test('a conversation loses its Brain, by hand or with the Brain', async () => {
  const attachment = (conversationId: string) => brainQueryKeys.attachment('sara', conversationId)
  for (const id of ['one', 'two']) {
    app.queryClient.setQueryData(attachment(id), { brainId: 'atlas', workspaceId: 'workspace' })
  }
  applyConversationBrainUnlinked(app.queryClient, 'sara', 'one')
  applyConversationBrainUnlinked(app.queryClient, 'sara', 'never read')
  expect(app.queryClient.getQueryData(attachment('one'))).toBeNull()
  expect(app.queryClient.getQueryData(attachment('never read'))).toBeUndefined()
  const gone = { brainId: 'atlas', workspaceId: 'workspace' }
  await applyBrainDeleted(app.queryClient, 'sara', gone)
  expect(app.queryClient.getQueryData(attachment('two'))).toBeNull()
})
