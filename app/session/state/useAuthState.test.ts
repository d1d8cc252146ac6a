import { expect, test } from 'vitest'
import { shallowRef } from 'vue'
import { provideService } from '@/foundation/runtime/services'
import type { SessionSnapshot } from './sessionSnapshot'
import { useAuthState } from './useAuthState'

test('a visitor stays one while the session is read again, unless the service was down', () => {
  const reading = { data: null, error: null, isPending: true, isRefetching: true, refetch: async () => {} }
  const read = { ...reading, isPending: false, isRefetching: false }
  const session = shallowRef<SessionSnapshot>(reading)
  provideService('$session', session)
  const { status } = useAuthState()
  const statuses = [reading, read, reading, { ...read, error: {} }, reading].map((snapshot) => {
    session.value = snapshot
    return status.value
  })
  expect(statuses).toEqual(['loading', 'anonymous', 'anonymous', 'unknown', 'loading'])
})
