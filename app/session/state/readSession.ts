import { promiseTimeout, until } from '@vueuse/core'
import { useService } from '@/foundation/runtime/services'
import { AuthControllerError } from '../requests/authErrors'
import { classifySession, type SessionSettleState, type SessionUser } from './sessionSnapshot'

/** The longest time that a page waits for the session. */
const SESSION_READ_LIMIT_MS = 8000

/** Fetches the session, or joins a running request. */
export async function readSession(): Promise<SessionSettleState> {
  const session = useService('$session')
  const isOpen = () => classifySession(session.value) === 'unsettled'
  async function read() {
    if (!isOpen()) await session.value.refetch()
    await until(isOpen).toBe(false)
  }
  await Promise.race([read(), promiseTimeout(SESSION_READ_LIMIT_MS)])
  return classifySession(session.value)
}

/** A response may get lost: after a failure, the session tells whether the request has worked. */
export async function unlessItWorked<T>(
  request: Promise<T>,
  hasWorked: (user: SessionUser | undefined) => boolean | undefined,
) {
  try {
    return await request
  } catch (error) {
    const state = await readSession()
    const isKnown = state === 'present' || state === 'absent'
    if (isKnown && hasWorked(useService('$session').value.data?.user)) return null
    throw error
  }
}

/** Call after a sign-in. A browser that blocks cookies is still signed out then. */
export async function requireSession() {
  if ((await readSession()) !== 'absent') return
  throw new AuthControllerError('COOKIES_BLOCKED', 'The browser has not kept the session cookie.')
}
