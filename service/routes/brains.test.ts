import { expect, it } from 'vitest'
import { addEntry, findBrain } from '../brains'
import { fillBrains } from '../testing/fillBrains'
import { startTestService } from '../testing/startTestService'

async function openBakery() {
  const service = await startTestService()
  const { bakery } = fillBrains(service.store, { uid: 'mina' })
  const client = service.as('mina')
  const { nodes } = await client.getGraph(bakery)
  return { client, bakery, idOf: (title: string) => nodes.find((node) => node.title === title)!.id }
}

it('finds word beginnings in either spelling, and shows the term in the snippet', async () => {
  const { client, bakery, idOf } = await openBakery()
  const search = async (query: string) => (await client.searchEntries(bakery, { query, limit: 10 })).entries

  expect(await search('كروس')).toEqual(await search('کروسان'))
  expect(await search('روسان')).toEqual([])
  expect(await search('آشپزخ')).toEqual([
    { entryId: idOf('دستور کروسان عوض شد'), snippet: expect.stringContaining('آشپزخانه') },
  ])
})

it('keeps content as typed and refuses to change an archived entry', async () => {
  const { client, idOf } = await openBakery()
  const content = '    indented code\n\n'

  expect(await client.updateEntry(idOf('اشتراک هفتگی نان'), { content })).toMatchObject({ content })
  await expect(client.updateEntry(idOf('دستور قدیم کروسان'), { content })).rejects.toMatchObject({
    message: 'BRAIN_ENTRY_ARCHIVED',
  })
})

it('names the workspace with all that a client has to forget when access is lost', async () => {
  const { client, bakery, idOf } = await openBakery()
  const { workspaceId } = await client.getBrain(bakery)
  expect(await client.getGraph(bakery)).toMatchObject({ workspaceId })
  expect(await client.getEntry(idOf('اشتراک هفتگی نان'))).toMatchObject({ workspaceId })
})

it('links two memories once that were saved at the same moment', async () => {
  const service = await startTestService()
  const { empty } = fillBrains(service.store, { uid: 'mina' })
  const brain = findBrain(service.store, empty)!
  const window = await service.listen('mina')
  const save = (title: string) =>
    addEntry(service, brain, { title, content: 'Sourdough rests overnight', conversationId: null })
  const ids = [save('First loaf'), save('Second loaf')]
  for (const id of ids) await window.until('brain:entry_enriched', ({ entryId }) => entryId === id)
  expect((await service.as('mina').getEntry(ids[0]!)).links).toHaveLength(1)
})
