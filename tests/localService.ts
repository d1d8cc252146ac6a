import type { Page, Request } from '@playwright/test'
import type { Mishap } from '../service/testing/control'
import { TEST_PASSWORD } from '../service/testing/testPassword'
import { apiClient } from './apiClient'
import { type Person, serviceUrl } from './people'

const post = (path: string, data: object) =>
  fetch(serviceUrl(`/testing/${path}`), { method: 'POST', body: JSON.stringify(data) })

/** A new person with an empty workspace, already signed in: for tests that are about something else. */
export async function signedInPerson(page: Page, name = 'Sara'): Promise<Person & { uid: string }> {
  const person = await (await post('people', { name })).json()
  await signInQuietly(page, person)
  return person
}

/** A new person who is also a member of somebody's first workspace. */
export const addColleague = async (owner: { uid: string }, name = 'Omid'): Promise<Person> =>
  (await post('people', { name, joins: owner.uid })).json()

/** One of the people whose conversations fill a new service: mina, omid, sara or kian. */
export const samplePerson = (name: string) => ({ email: `${name}@zorvan.test`, password: TEST_PASSWORD })

/** Signs in without showing the page. */
export async function signInQuietly(page: Page, { email, password }: Pick<Person, 'email' | 'password'>) {
  const { value } = await (await fetch(serviceUrl('/bot-check'), { method: 'POST' })).json()
  const origin = serviceUrl('').replace(/\d+$/, (port) => String(Number(port) - 1))
  const response = await page.request.post(serviceUrl('/auth/sign-in/email'), {
    data: { email, password },
    headers: { origin, 'x-captcha-response': value },
  })
  if (!response.ok()) throw new Error(await response.text())
}

/**
 * Simulates a fault for the next calls of an operation. Pass a user's `email`, so that other tests aren't
 * affected.
 */
export const playMishap = (mishap: Mishap & { email: string }) => post('mishaps', mishap)

/** Keeps calls on a path of the service, or requests for a file, waiting until the result is called. */
export async function holdBack(page: Page, path: string | RegExp) {
  let release = () => {}
  const released = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route(typeof path === 'string' ? serviceUrl(path) : path, async (route) => {
    await released
    await route.continue()
  })
  return release
}

export const fillUsage = (size: { uid: string; records: number }) => post('fill-usage', size)

export const cutSockets = (email: string) => post('cut-sockets', { email })

/** Lets the service answer with this text. Resolves when the answer has ended. */
export const dictateAnswer = (asker: Person & { uid: string }, conversationId: string, ...chunks: string[]) =>
  post('dictate', { asker, conversationId, chunks, chunksPerSecond: 60 })

/** Gives the person's workspace as many conversations as measurements need. */
export async function fillWorkspace(size: { uid: string; conversations: number; messages: number }) {
  return (await post('fill', size)).json() as Promise<{ workspaceId: string; conversationId: string }>
}

/** Adds Brains of 60, 450 and no entries to the person's workspace, and `more` empty ones. */
export async function fillBrains(size: { uid: string; more?: number }) {
  type Ids = Record<'workspaceId' | 'bakery' | 'interviews' | 'empty', string>
  return (await post('fill-brains', size)).json() as Promise<Ids>
}

/** Opens a path, and waits for the connection. What happens elsewhere before that raises no notice. */
export async function openConnected(page: Page, path: string) {
  const connected = page
    .waitForEvent('websocket')
    .then((socket) => socket.waitForEvent('framereceived', ({ payload }) => payload.includes('handshake')))
  await page.goto(path)
  await connected
}

/** An API client for the page's user, like another device. */
export const apiOf = (page: Page) => apiClient(page, serviceUrl(''))

/** Lets the service perform the next request to a path, but its response never arrives. */
export async function loseResponse(page: Page, path: string) {
  await page.route(
    serviceUrl(path),
    async (route) => {
      const request = route.request()
      // From outside the browser, which would keep the cookies.
      await fetch(request.url(), {
        method: request.method(),
        headers: await sentHeaders(request),
        body: request.postData(),
      })
      await route.abort()
    },
    { times: 1 },
  )
}

const sentHeaders = async (request: Request) =>
  Object.fromEntries((await request.headersArray()).map(({ name, value }) => [name, value]))

/** Aborts matching requests until `mend` is called, and counts them. */
export async function cutCalls(page: Page, url: RegExp) {
  const cut = { calls: 0, mend: () => page.unroute(url) }
  await page.route(url, (route) => {
    cut.calls++
    return route.abort()
  })
  return cut
}
