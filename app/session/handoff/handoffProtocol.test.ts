import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import {
  buildAppCallbackUrl,
  createPkcePair,
  decideHandoff,
  decodeHandoffToken,
  encodeHandoffToken,
  extractHandoffToken,
} from './handoffProtocol'

const params = { client_id: 'electron', state: 's', code_challenge: 'c' }

test.each([
  ['present', { client_id: 'electron', state: 's', code_challenge: '' }, true, 'invalid'],
  ['errored', params, true, 'network-error'],
  ['absent', params, true, 'sign-in'],
  ['present', params, true, 'choose'],
  ['present', { ...params, prompt: 'continue' }, true, 'transfer'],
  ['present', { ...params, prompt: 'continue' }, false, 'choose'],
] as const)('session %s with %j, just signed in: %s → %s', (session, query, justSignedIn, decision) => {
  expect(decideHandoff(session, query, justSignedIn)).toBe(decision)
})

test('the challenge is the digest of the verifier', async () => {
  const { state, codeVerifier, codeChallenge } = await createPkcePair()
  expect([state.length, codeVerifier.length]).toEqual([22, 43])
  expect(codeChallenge).toBe(createHash('sha256').update(codeVerifier).digest('base64url'))
})

test('a token survives the way through the callback address', () => {
  const token = encodeHandoffToken('kōd-1', 'state-1')
  expect(token).not.toMatch(/[+/=]/)
  expect(decodeHandoffToken(extractHandoffToken(buildAppCallbackUrl(token))!)).toEqual({
    identifier: 'kōd-1',
    state: 'state-1',
  })
  expect(decodeHandoffToken(encodeHandoffToken('', 'state-1'))).toBeUndefined()
  expect(decodeHandoffToken('%%%')).toBeUndefined()
})

test.each([
  ['zorvan://auth?token=t', 't'],
  ['zorvan://auth/?token=t', 't'],
  ['zorvan:///auth?token=t', 't'],
  ['zorvan://auth#token=t', 't'],
  ['zorvan://auth?token=t#_=_', 't'],
  ['zorvan://auth?token=', undefined],
  ['zorvan://other?token=t', undefined],
  ['zorvan://auth/more?token=t', undefined],
  ['not an address', undefined],
])('%s carries %s', (address, token) => {
  expect(extractHandoffToken(address)).toBe(token)
})
