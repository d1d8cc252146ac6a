import { promiseTimeout, until } from '@vueuse/core'
import { useService } from '@/foundation/runtime/services'
import { classifySession, type SessionSettleState } from './sessionSnapshot'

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
