import type { SessionSettleState } from '../state/sessionSnapshot'

export const HANDOFF_CLIENT_ID = 'electron'

type Query = Record<string, unknown>

export interface HandoffParams {
  client_id: string
  state: string
  code_challenge: string
  code_challenge_method?: string
}

export type HandoffDecision = 'invalid' | 'network-error' | 'sign-in' | 'transfer' | 'choose'

export function firstQueryString(value: unknown) {
  const first = Array.isArray(value) ? value[0] : value
  return typeof first === 'string' ? first : ''
}

export function parseHandoffParams(query: Query): HandoffParams | undefined {
  const params: HandoffParams = {
    client_id: firstQueryString(query.client_id),
    state: firstQueryString(query.state),
    code_challenge: firstQueryString(query.code_challenge),
  }
  if (!params.client_id || !params.state || !params.code_challenge) return undefined
  const method = firstQueryString(query.code_challenge_method)
  return method ? { ...params, code_challenge_method: method } : params
}

/** `justSignedIn`: this tab signed in for this request. Only then is the confirmation skipped. */
export function decideHandoff(
  session: SessionSettleState,
  query: Query,
  justSignedIn: boolean,
): HandoffDecision {
  if (!parseHandoffParams(query)) return 'invalid'
  if (session === 'errored' || session === 'unsettled') return 'network-error'
  if (session === 'absent') return 'sign-in'
  return firstQueryString(query.prompt) === 'continue' && justSignedIn ? 'transfer' : 'choose'
}

export async function createPkcePair() {
  const codeVerifier = base64UrlEncode(crypto.getRandomValues(new Uint8Array(32)))
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(codeVerifier))
  return {
    state: base64UrlEncode(crypto.getRandomValues(new Uint8Array(16))),
    codeVerifier,
    codeChallenge: base64UrlEncode(new Uint8Array(digest)),
  }
}

export function encodeHandoffToken(identifier: string, state: string) {
  return base64UrlEncode(new TextEncoder().encode(JSON.stringify({ identifier, state })))
}

export function decodeHandoffToken(token: string) {
  try {
    const bytes = Uint8Array.from(base64UrlDecode(token), (character) => character.charCodeAt(0))
    const { identifier, state } = JSON.parse(new TextDecoder().decode(bytes))
    if (typeof identifier !== 'string' || typeof state !== 'string' || !identifier || !state) return undefined
    return { identifier, state }
  } catch {
    return undefined
  }
}

export const buildAppCallbackUrl = (token: string) => `zorvan://auth?${new URLSearchParams({ token })}`

/** Returns the token of an app callback URL, else undefined. */
export function extractHandoffToken(address: string) {
  // Not by `URL`, since Chromium before 130 finds no host in an app's own scheme.
  const [, query = ''] = /^zorvan:\/+auth\/?[?#](.*)/i.exec(address) ?? []
  return new URLSearchParams(query.replace('#', '&')).get('token') || undefined
}

export function base64UrlEncode(bytes: Uint8Array) {
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
}

export const base64UrlDecode = (text: string) => atob(text.replaceAll('-', '+').replaceAll('_', '/'))
