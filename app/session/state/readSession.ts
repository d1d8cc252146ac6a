import { promiseTimeout, until } from '@vueuse/core'
import { useService } from '@/foundation/runtime/services'
import { classifySession, type SessionSettleState } from './sessionSnapshot'

/** No page waits longer for a service that doesn't answer. */
const SESSION_READ_LIMIT_MS = 8000

/** Asks the service who is signed in, or joins the question that is already under way. */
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
