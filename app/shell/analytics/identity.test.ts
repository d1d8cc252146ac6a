import { expect, test } from 'vitest'
import type { ProductAnalytics } from '@/foundation/analytics/analyticsVendors'
import { createIdentitySync } from './identity'

const mina = { uid: 'mina', name: 'Mina', email: 'mina@example.com', createdAt: '2026-01-02T03:04:05Z' }
const omid = { ...mina, uid: 'omid' }

test.each([
  ['the same person twice', '', [mina, { ...mina }], ['mina']],
  ['a new name', '', [mina, { ...mina, name: 'Mina K' }], ['mina', 'mina']],
  ['a visitor', '', [undefined], []],
  ['out, out again, back in', '', [mina, undefined, undefined, mina], ['mina', 'reset', 'mina']],
  ['one person straight after another', '', [mina, omid], ['mina', 'reset', 'omid']],
  ['a session that ended between visits', 'mina', [undefined], ['reset']],
  ['a returning person', 'mina', [mina], ['mina']],
])('%s', (_, remembered, users, expected) => {
  const calls: string[] = []
  let known = remembered
  const library: ProductAnalytics = {
    capture() {},
    identifiedUid: () => known,
    identify(uid) {
      known = uid
      calls.push(uid)
    },
    reset() {
      known = ''
      calls.push('reset')
    },
  }
  const sync = createIdentitySync('zorvan')
  for (const user of users) sync(library, user)
  expect(calls).toEqual(expected)
})
