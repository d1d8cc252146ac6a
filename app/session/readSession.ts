import { until } from '@vueuse/core'
import { useService } from '../shell/foundation/services'
import { classifySession, type SessionSettleState } from './sessionSnapshot'

/** Asks the service who is signed in, or joins the question that is already under way. */
export async function readSession(): Promise<SessionSettleState> {
  const session = useService('$session')
  if (classifySession(session.value) !== 'unsettled') await session.value.refetch()
  return classifySession(
    await until(session).toMatch((snapshot) => classifySession(snapshot) !== 'unsettled'),
  )
}
