import { START_LOCATION } from 'vue-router'
import type { PageGuard } from '@/foundation/navigation/routeMeta'
import { useService } from '@/foundation/runtime/services'
import { parseHandoffParams } from '../handoff/handoffProtocol'
import { safeReturnPath } from '../return-path/safeReturnPath'
import { isOptimisticIdentityBootEnabled, readLastConfirmedUid } from '../state/optimisticIdentity'
import { readSession } from '../state/readSession'
import { classifySession } from '../state/sessionSnapshot'

/** For signed-in users only. Also passes if the session can't be read. */
export const authGuard: PageGuard = async (to, from) => {
  const state = classifySession(useService('$session').value)
  // Only the hash or query changed.
  if (from !== START_LOCATION && to.path === from.path && state !== 'absent') return
  if (state === 'present' || state === 'errored') return
  if (state === 'unsettled' && isOptimisticIdentityBootEnabled() && readLastConfirmedUid()) return
  // At start the session was just read. Later, the user may have signed in in another tab.
  const isFresh = state === 'absent' && from === START_LOCATION
  if (!isFresh && (await readSession()) !== 'absent') return
  return { path: '/auth/sign-in', query: { returnTo: to.fullPath } }
}

export const guestGuard: PageGuard = async (to) => {
  const state = classifySession(useService('$session').value)
  if (state === 'absent' || state === 'errored') return
  if ((await readSession()) !== 'present') return
  const handoff = parseHandoffParams(to.query)
  if (!handoff) return safeReturnPath(to.query.returnTo, '/chat')
  const page = to.path.endsWith('/auth/sign-up') ? { page: 'sign-up' } : {}
  return { path: '/auth/handoff', query: { ...handoff, ...page } }
}
