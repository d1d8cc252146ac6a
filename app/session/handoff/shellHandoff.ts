import { ref } from 'vue'
import type { Router } from 'vue-router'
import { localeCode } from '@/foundation/i18n/i18n'
import { desktopBridge } from '@/foundation/platform/desktopBridge'
import { phoneShell } from '@/foundation/platform/phoneShell'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import { useService } from '@/foundation/runtime/services'
import { AuthControllerError } from '../requests/authErrors'
import { authRequest } from '../requests/authRequest'
import { safeReturnPath } from '../return-path/safeReturnPath'
import { readSession, requireSession } from '../state/readSession'
import { createPkcePair, decodeHandoffToken, extractHandoffToken, HANDOFF_CLIENT_ID } from './handoffProtocol'
import {
  clearPendingHandoff,
  type PendingHandoff,
  readPendingHandoff,
  writePendingHandoff,
} from './pendingHandoff'

/** True while waiting for the sign-in in the system browser. */
export const isAwaitingBrowser = ref(false)

/** Opens the sign-in pages in the system browser, where password managers work. */
export async function startHandoff({ page, returnTo }: { page?: string; returnTo?: unknown } = {}) {
  const { state, codeVerifier, codeChallenge } = await createPkcePair()
  // The browser may be set to another language.
  const url = new URL(`/${localeCode.value}/auth/handoff`, runtimeConfig().WEB_ENDPOINT)
  url.search = new URLSearchParams({
    ...(page && page !== 'sign-in' ? { page } : {}),
    client_id: HANDOFF_CLIENT_ID,
    state,
    code_challenge: codeChallenge,
    code_challenge_method: 'S256',
  }).toString()
  writePendingHandoff({ state, codeVerifier, returnTo: safeReturnPath(returnTo, '/chat') })
  const phone = phoneShell()
  if (phone) await phone.browser.open(url.href)
  else await desktopBridge()?.io.openExternal(url.href)
  isAwaitingBrowser.value = true
}

/** Signs in with the token of a callback URL. Ignores other URLs. */
export async function completeHandoff(address: string, router: Router): Promise<'ignored' | 'completed'> {
  const token = extractHandoffToken(address)
  if (!token) return 'ignored'
  try {
    return await redeem(token, router)
  } finally {
    isAwaitingBrowser.value = false
  }
}

async function redeem(token: string, router: Router) {
  const grant = decodeHandoffToken(token)
  if (!grant) throw new Error('The auth callback token is malformed.')
  const pending = readPendingHandoff()
  if (!pending) {
    // A shell may pass its launch URL again at every start.
    if ((await readSession()) === 'present') return 'ignored'
    throw new AuthControllerError('HANDOFF_EXPIRED', 'The sign-in request expired. Start again from the app.')
  }
  if (grant.state !== pending.state) {
    clearPendingHandoff()
    throw new Error('The auth callback does not match the pending sign-in request.')
  }
  await exchangeCode(grant, pending)
  clearPendingHandoff()
  await requireSession()
  await useService('$queryClient').invalidateQueries({ queryKey: ['user', 'profile'] })
  await router.replace(pending.returnTo)
  return 'completed'
}

async function exchangeCode(
  { identifier, state }: { identifier: string; state: string },
  pending: PendingHandoff,
) {
  const { codeVerifier } = pending
  const phone = phoneShell()
  if (phone?.platform === 'ios') {
    await phone.sessionTransfer.exchange({ token: identifier, state, codeVerifier })
    return
  }
  await authRequest((signal) =>
    useService('$authClient').$fetch('/electron/token', {
      method: 'POST',
      body: { token: identifier, state, code_verifier: codeVerifier },
      signal,
    }),
  )
}
