import { createHash } from 'node:crypto'
import { get } from 'node:http'
import { expect, it, vi } from 'vitest'
import type { OmbrixClient } from '../api/client'
import { APP_ORIGIN, startTestService } from './testing/startTestService'

const PASSWORD = 'a-long-secret'
const KIAN = { name: 'Kian', email: 'kian@example.org', password: PASSWORD }
const FOLDER = { name: 'Plans', iconName: 'icon-[solar--folder-bold]', iconColor: '#F97316' }
const INSTRUCTIONS = { callName: '', occupation: '', traits: [], extra: '', active: true }

async function start(pace?: number) {
  const service = await startTestService(pace ? { pace } : {})
  const mina = service.as('mina')
  const workspaceId = (await mina.getAllWorkspaces())[0]!.id
  const ask = (client: OmbrixClient, content: string, brainId?: string) =>
    client.createMessageAskingAI({
      workspaceId,
      conversationId: null,
      folderId: null,
      askFrom: 'AUTO',
      trackingId: crypto.randomUUID(),
      content,
      brainId,
    })
  const lastMail = () => service.outbox.mailsTo(KIAN.email)[0]!
  return { ...service, mina, workspaceId, ask, lastMail, browser: () => openBrowser(service.origin) }
}

type Started = Awaited<ReturnType<typeof start>>

/** Calls the sign-in as a page of the app does, and keeps its cookies. */
function openBrowser(origin: string) {
  const cookies = new Map<string, string>()
  async function send(path: string, body?: object) {
    const { value } = await (await fetch(`${origin}/bot-check`, { method: 'POST' })).json()
    const response = await fetch(new URL(path, origin), {
      method: body ? 'POST' : 'GET',
      body: body && JSON.stringify(body),
      redirect: 'manual',
      headers: {
        origin: APP_ORIGIN,
        'content-type': 'application/json',
        'x-captcha-response': value,
        cookie: [...cookies.values()].join('; '),
      },
    })
    for (const cookie of response.headers.getSetCookie()) {
      cookies.set(cookie.split('=')[0]!, cookie.split(';')[0]!)
    }
    return response
  }
  const read = async (path: string, body?: object) => (await send(path, body)).json()
  return { send, read, token: async (): Promise<string> => (await read('/auth/token')).token }
}

async function signUp(service: Started) {
  const browser = service.browser()
  await browser.send('/auth/sign-up/email', KIAN)
  return browser
}

async function resetPassword({ browser, lastMail }: Started) {
  await browser().send('/auth/request-password-reset', { email: KIAN.email })
  const token = new URL(lastMail().link!).pathname.split('/').at(-1)
  await browser().send('/auth/reset-password', { token, newPassword: 'another-secret' })
}

it.each([
  ['127.0.0.1:PORT', 200, 101],
  ['localhost:PORT', 200, 101],
  ['evil.example:PORT', 403, 400],
  ['localhost.evil.example:PORT', 403, 400],
  ['localhost:1', 403, 400],
])('answers the host %s with %i, and its socket with %i', async (name, pageStatus, socketStatus) => {
  const { origin } = await start()
  const host = name.replace('PORT', new URL(origin).port)
  const statusOf = (path: string, headers = {}) =>
    new Promise((resolve) => {
      get(origin + path, { agent: false, headers: { host, ...headers } })
        .on('response', (response) => resolve(response.resume().statusCode))
        .on('upgrade', (response, socket) => {
          socket.destroy()
          resolve(response.statusCode)
        })
    })
  const upgrade = {
    connection: 'Upgrade',
    upgrade: 'websocket',
    'sec-websocket-version': '13',
    'sec-websocket-key': Buffer.alloc(16).toString('base64'),
  }
  expect(await statusOf('/outbox')).toBe(pageStatus)
  expect(await statusOf('/socket.io/?EIO=4&transport=websocket', upgrade)).toBe(socketStatus)
})

it('mails an invitation, and keeps it from an address until that is verified', async () => {
  const service = await start()
  const { mina, workspaceId, store, lastMail } = service
  const browser = await signUp(service)
  const kian = service.as(await browser.token())
  const window = await service.listen(await browser.token())
  await mina.issueInvitation({ email: 'Kian@example.org', workspaceId })
  const { id, token } = store.one<{ id: string; token: string }>('SELECT id, token FROM invitations')!
  expect(lastMail().link).toBe(`${APP_ORIGIN}/fa/invitation?id=${id}`)

  for (const attempt of [
    () => kian.getMyInvitations(),
    () => kian.getWorkspacePreview(workspaceId),
    () => kian.acceptInvitation({ token }),
    () => kian.rejectInvitation({ token }),
  ]) {
    await expect(attempt()).rejects.toMatchObject({ status: 403, code: 'EMAIL_NOT_VERIFIED' })
  }
  expect(await kian.getAllWorkspaces()).toHaveLength(1)
  expect(window.events.map(({ name }) => name)).toEqual(['handshake'])

  await browser.send('/auth/email-otp/send-verification-otp', { ...KIAN, type: 'email-verification' })
  await browser.send('/auth/email-otp/verify-email', { email: KIAN.email, otp: lastMail().code })
  await kian.acceptInvitation({ token })
  expect(await kian.getAllWorkspaces()).toHaveLength(2)

  await kian.updateCurrentUser({ locale: 'es-ES' })
  const omid = service.as('omid')
  await omid.issueInvitation({ email: KIAN.email, workspaceId: (await omid.getAllWorkspaces())[0]!.id })
  expect(lastMail().link).toMatch(`${APP_ORIGIN}/es/invitation`)
})

it('closes the sockets of a session that signs out, and all of them with a password reset', async () => {
  const service = await start()
  const laptop = await signUp(service)
  const phone = service.browser()
  await phone.send('/auth/sign-in/email', KIAN)
  const onLaptop = await service.listen(await laptop.token())
  const onPhone = await service.listen(await phone.token())

  await laptop.send('/auth/sign-out', {})
  await vi.waitUntil(() => onLaptop.socket.disconnected, 10_000)
  expect(onPhone.socket.connected).toBe(true)
  await resetPassword(service)
  await vi.waitUntil(() => onPhone.socket.disconnected, 10_000)
})

it('takes a handoff code only until the password is reset', async () => {
  const service = await start()
  const browser = await signUp(service)
  const challenge = createHash('sha256').update('verifier').digest('base64url')
  const path = `/auth/electron/transfer-user?client_id=electron&state=s&code_challenge=${challenge}`
  const issue = async () => (await browser.read(path, {})).electron_authorization_code
  const redeem = (token: string) =>
    service.browser().send('/auth/electron/token', { token, state: 's', code_verifier: 'verifier' })
  const [first, second] = [await issue(), await issue()]
  expect((await redeem(first)).status).toBe(200)
  await resetPassword(service)
  expect((await redeem(second)).status).toBe(400)
})

it('stops sending an answer to the removed member who asked for it', async () => {
  const { mina, as, listen, ask, workspaceId } = await start(0.2)
  await mina.issueInvitation({ email: 'omid@example.org', workspaceId })
  await as('omid').acceptInvitation((await as('omid').getMyInvitations())[0]!)
  const [ours, theirs] = [await listen('mina'), await listen('omid')]
  const { conversation } = await ask(as('omid'), 'demo:slow')
  ours.socket.emit('conversation:join', { conversationId: conversation.id })
  await theirs.until('conversation:stream_chunk')

  const { members } = await mina.getWorkspaceById(workspaceId)
  await mina.removeWorkspaceMembers(workspaceId, { memberIds: [members[1]!.id] })
  await theirs.until('workspace:access_revoked')
  ours.forget()
  await ours.until('conversation:stream_chunk')
  await mina.stopStream(conversation.id)
  await ours.until('conversation:stream_ended')
  expect(theirs.events.at(-1)?.name).toBe('workspace:access_revoked')
})

it.each(['conversation', 'workspace'])('deletes a shared link with its %s', async (deleted) => {
  const { mina, ask, workspaceId } = await start()
  const { conversation } = await ask(mina, 'hi')
  const { shareId } = await mina.createConversationShare(conversation.id)
  await (deleted === 'workspace'
    ? mina.deleteWorkspace(workspaceId)
    : mina.deleteConversation(conversation.id))
  await expect(mina.getConversationShare(shareId)).rejects.toMatchObject({ code: 'SHARE_NOT_FOUND' })
})

it('lets the social stand-in into its own accounts only', async () => {
  const service = await start()
  await service.createAccount(KIAN)
  async function continueAs(email: string) {
    const browser = service.browser()
    const { url } = await browser.read('/auth/sign-in/social', {
      provider: 'google-zorvan',
      callbackURL: APP_ORIGIN,
    })
    const state = new URL(url).searchParams.get('state')!
    const body = new URLSearchParams({ state, email, name: 'Somebody', choice: 'accept' })
    const accepted = await fetch(url, { method: 'POST', body, redirect: 'manual' })
    await browser.send(accepted.headers.get('location')!)
    return (await browser.read('/auth/get-session'))?.user.uid
  }
  expect(await continueAs(KIAN.email)).toBeUndefined()
  const uid = await continueAs('new@example.org')
  expect(uid).toBeTruthy()
  expect(await continueAs('new@example.org')).toBe(uid)
})

it('checks five passwords for an address, also when more are sent at once', async () => {
  const { browser } = await start()
  const tries = Array.from({ length: 8 }, () => browser().send('/auth/sign-in/email', KIAN))
  const statuses = (await Promise.all(tries)).map(({ status }) => status)
  expect(statuses.toSorted()).toEqual([401, 401, 401, 401, 401, 429, 429, 429])
})

it('serves no sign-in endpoint that the app does not use, and checks a sign-up', async () => {
  const { browser } = await start()
  const { send, read } = browser()
  const image = 'https://evil.example/pixel.png'
  expect(await read('/auth/sign-up/email', { ...KIAN, name: 'k'.repeat(101) })).toMatchObject({
    code: 'NAME_INVALID',
  })
  expect(await read('/auth/sign-up/email', { ...KIAN, image })).toMatchObject({ user: { image: null } })
  for (const path of ['sign-in/email-otp', 'update-user', 'email-otp/reset-password', 'link-social']) {
    expect((await send(`/auth/${path}`, { ...KIAN, image })).status, path).toBe(404)
  }
})

const invite = (change: object) => (service: Started) =>
  service.mina.issueInvitation({ email: KIAN.email, workspaceId: service.workspaceId, ...change })
const addFolder = (change: object) => (service: Started) =>
  service.mina.createFolder({ ...FOLDER, workspaceId: service.workspaceId, ...change })
const changeFolder = (change: object) => async (service: Started) =>
  service.mina.updateFolder((await addFolder({})(service)).id, change)
const instruct = (change: object) => (service: Started) =>
  service.mina.updateCurrentUserCustomInstructions({ ...INSTRUCTIONS, ...change })

it.each<[string, string, (service: Started) => Promise<unknown>]>([
  ['a very long address', 'EMAIL_INVALID', invite({ email: `${'a'.repeat(250)}@example.org` })],
  ['an address that stalls a pattern', 'EMAIL_INVALID', invite({ email: `${'@.'.repeat(2000)} x` })],
  ['two addresses as one', 'EMAIL_INVALID', invite({ email: 'a@b.cd,e@f.gh' })],
  ['a very long invitation', 'TEXT_TOO_LONG', invite({ description: 'a'.repeat(2001) })],
  ['a message with a NUL', 'TEXT_HAS_NUL', ({ ask, mina }) => ask(mina, 'before\0after')],
  ['a first question for an unknown Brain', 'BRAIN_NOT_FOUND', ({ ask, mina }) => ask(mina, 'hi', 'none')],
  ['classes as a folder icon', 'INVALID_INPUTS', addFolder({ iconName: 'fixed inset-0' })],
  ['a style as a folder colour', 'INVALID_INPUTS', addFolder({ iconColor: 'url(//evil.example)' })],
  ['classes as a changed icon', 'INVALID_INPUTS', changeFolder({ iconName: 'fixed inset-0' })],
  ['a word as a changed colour', 'INVALID_INPUTS', changeFolder({ iconColor: 'red' })],
  ['instructions of a wrong type', 'INVALID_INPUTS', instruct({ traits: 'witty' })],
  ['500 KB of instructions', 'TEXT_TOO_LONG', instruct({ extra: 'a'.repeat(500_000) })],
])('refuses %s with %s, and leaves no conversation', async (_what, code, attempt) => {
  const service = await start()
  await expect(attempt(service)).rejects.toMatchObject({ code })
  expect(service.store.all('SELECT id FROM conversations')).toEqual([])
})
