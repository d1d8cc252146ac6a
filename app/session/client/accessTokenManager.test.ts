import { expect, test, vi } from 'vitest'
import { AuthSessionExpiredError, AuthSynchronizationError } from '../requests/authErrors'
import { AccessTokenManager } from './accessTokenManager'
import { createUnauthorizedHandler } from './unauthorizedHandler'

const now = 1_000_000_000
/** The device's clock is ahead. */
const issuedAt = now / 1000 - 1200
const tokenFor = (seconds: number, name = '') =>
  `h.${btoa(JSON.stringify({ iat: issuedAt, exp: issuedAt + seconds, name }))}.s`

function managerOf(...tokens: (string | undefined)[]) {
  const fetchToken = vi.fn(async () => ({ data: { token: tokens.shift() }, error: null }))
  return { fetchToken, manager: new AccessTokenManager(fetchToken, () => now) }
}

test('callers share one request and its token, until shortly before it expires', async () => {
  const { manager, fetchToken } = managerOf(tokenFor(900), tokenFor(20), tokenFor(900, 'third'))
  const [first, second] = await Promise.all([manager.getToken(), manager.getToken({ forceRefresh: true })])
  expect(first).toBe(second)
  expect(await manager.getToken()).toBe(first)
  expect(fetchToken).toHaveBeenCalledTimes(1)

  await manager.getToken({ forceRefresh: true })
  expect(await manager.getToken()).toBe(tokenFor(900, 'third'))
})

test('a refresh overtaken by a change of user delivers nothing', async () => {
  const { manager, fetchToken } = managerOf(tokenFor(900, 'old'), tokenFor(900, 'new'))
  const overtaken = manager.getToken()
  manager.clear()
  const current = manager.getToken()
  await expect(overtaken).rejects.toMatchObject({ code: 'TOKEN_INVALIDATED', status: 401 })
  expect(await current).toBe(tokenFor(900, 'new'))
  expect(fetchToken).toHaveBeenCalledTimes(2)
})

test.each([
  [undefined, 'TOKEN_UNAVAILABLE'],
  ['h.bm90IGpzb24.s', 'INVALID_TOKEN'],
  [`h.${btoa('{}')}.s`, 'INVALID_TOKEN'],
])('the answer %s fails with %s', async (token, code) => {
  await expect(managerOf(token).manager.getToken()).rejects.toMatchObject({ code })
})

test.each([
  ['still live', async () => true, AuthSynchronizationError, 0],
  ['over', async () => false, AuthSessionExpiredError, 1],
  ['unreadable', () => Promise.reject(new Error('offline')), AuthSynchronizationError, 0],
])('requests refused together look once whether the session is %s', async (_, look, failure, expired) => {
  const hasLiveSession = vi.fn(look)
  const expireSession = vi.fn(async () => {})
  const handle = createUnauthorizedHandler({ discardAccessToken: () => {}, hasLiveSession, expireSession })
  const outcomes = await Promise.allSettled([handle('first'), handle('second')])
  for (const outcome of outcomes) expect(outcome).toMatchObject({ reason: expect.any(failure) })
  expect(hasLiveSession).toHaveBeenCalledTimes(1)
  expect(expireSession).toHaveBeenCalledTimes(expired)
})
