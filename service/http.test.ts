import { expect, it } from 'vitest'
import { operations } from '../api/operations'
import { startTestService } from './testing/startTestService'
import { recordUsage } from './usage'

it('refuses nonsense in every operation, and goes on', { timeout: 60_000 }, async () => {
  const { origin, as } = await startTestService({ pace: 0.001 })
  const mina = as('mina')
  const workspaceId = (await mina.getAllWorkspaces())[0]!.id
  const question = {
    workspaceId,
    conversationId: null,
    folderId: null,
    askFrom: 'AUTO',
    trackingId: 't',
    content: 'hi',
  }
  const { conversation, userMessage } = await mina.createMessageAskingAI(question)
  const folder = await mina.createFolder({
    workspaceId,
    name: 'a',
    iconName: 'icon-[solar--folder-bold]',
    iconColor: '#F97316',
  })
  const brain = await mina.create({ workspaceId, name: 'n' })
  const ids: Record<string, string> = {
    workspaceId,
    conversationId: conversation.id,
    messageId: userMessage.id,
    folderId: folder.id,
    brainId: brain.id,
  }
  const wrongKinds =
    `name title models workspaceId content memberIds email token whiteList attachments description
    iconName iconColor locale preset prompt trackingId summary creditUsage enabled`.split(/\s+/)
  const bodies = [
    '{broken',
    'null',
    '{}',
    JSON.stringify(Object.fromEntries(wrongKinds.map((name) => [name, { a: 1 }]))),
    JSON.stringify({
      ...question,
      ...ids,
      name: 'x',
      models: [null],
      memberIds: [7],
      attachments: 5,
      prompt: 'x',
    }),
  ]
  const queries = ['page=-1&limit=x&cursor=y&format=toString', 'page=1e99&limit=1e99&cursor=1e99&keyword=%25']

  const send = async (name: string, method: string, path: string, body?: string) => {
    const headers = { authorization: 'Bearer mina', 'content-type': 'application/json' }
    const { status } = await fetch(origin + path, { method, headers, body })
    return { name, body, status }
  }
  const outcomes = []
  for (const [name, { method, path }] of Object.entries(operations)) {
    const place = path.replace(/:(\w+)/g, (_, id) => ids[id] ?? 'nobody')
    if (method === 'GET')
      for (const query of queries) outcomes.push(await send(name, method, `${place}?${query}`))
    else if (method !== 'DELETE')
      for (const body of bodies) outcomes.push(await send(name, method, place, body))
  }
  expect(outcomes.filter(({ status }) => status >= 500)).toEqual([])
  expect(await mina.getAllWorkspaces()).toBeTruthy()
})

it('works once when a broken connection makes the browser repeat its call', async () => {
  const { as } = await startTestService()
  const mina = as('mina')
  const workspaceId = (await mina.getAllWorkspaces())[0]!.id
  const create = (key: string, client = mina) =>
    client.create({ workspaceId, name: 'Bread' }, { headers: { 'idempotency-key': key } })
  const [first, repeated] = await Promise.all([create('a'), create('a')])
  expect(repeated).toEqual(first)
  await expect(create('b')).rejects.toMatchObject({ status: 409 })
  await expect(create('a', as('omid'))).rejects.toMatchObject({ status: 403 })

  // A key is only good for the call that it came with.
  const headers = { 'idempotency-key': 'a' }
  await expect(mina.create({ workspaceId, name: 'Cakes' }, { headers })).rejects.toMatchObject({
    status: 422,
  })
  await expect(mina.deleteBrain(first.id, { headers })).rejects.toMatchObject({ status: 422 })
  expect(await mina.getBrain(first.id, { headers })).toMatchObject({ name: 'Bread' })
})

it('makes one thing of a creation that is asked for again after a lost response', async () => {
  const { as, playMishap } = await startTestService({ testing: true })
  const mina = as('mina')
  const create = () => mina.createWorkspace({ workspaceName: 'Bread' })
  const count = async () => (await mina.getAllWorkspaces()).filter(({ name }) => name === 'Bread').length
  await playMishap({ operation: 'createWorkspace', loseResponse: true, times: 3 })
  await expect(create()).rejects.toMatchObject({ kind: 'network', message: 'no-response' })
  await create()
  expect(await count()).toBe(1)
  await create()
  expect(await count()).toBe(2)

  await playMishap({ operation: 'uploadAttachmentFile', loseResponse: true })
  for (const text of ['one', 'two'])
    await mina.uploadAttachmentFile({ file: new File([text], `${text}.txt`) })
  expect((await mina.getAssetsByUser({ page: 1, limit: 5 })).totalItems).toBe(2)
})

it('makes a folder again that a lost response had created, once that one is deleted', async () => {
  const { as, playMishap } = await startTestService({ testing: true })
  const mina = as('mina')
  const workspaceId = (await mina.getAllWorkspaces())[0]!.id
  const look = { iconName: 'icon-[solar--folder-bold]', iconColor: '#F97316' }
  const create = () => mina.createFolder({ workspaceId, name: 'Bread', ...look })
  await playMishap({ operation: 'createFolder', loseResponse: true, times: 2 })
  await expect(create()).rejects.toMatchObject({ message: 'no-response' })
  const [lost] = await mina.getAllFoldersInWorkspace(workspaceId)
  await mina.deleteFolder(lost!.id)
  const { id } = await create()
  expect(await mina.getAllFoldersInWorkspace(workspaceId)).toMatchObject([{ id }])
})

it('names what used stars in the language of the call', async () => {
  const { as, store } = await startTestService()
  recordUsage(store, 'mina', 'council:balanced-discussion', 0)
  const { usages } = await as('mina').getUsage({})
  expect(usages).toMatchObject([{ featureName: 'شورا · گفت‌وگوی متعادل' }])
})
