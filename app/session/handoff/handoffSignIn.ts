import { tabStorage } from '@/foundation/preferences/storage'

const HANDOFF_SIGN_IN_KEY = 'ombrix:handoff-sign-in'

/** Notes that this tab signs in for a shell's request; only then may the question "continue as …?" be skipped. */
export function markHandoffSignIn(state: string) {
  tabStorage.write(HANDOFF_SIGN_IN_KEY, state)
}

/** True once for the request that this tab signed in for. */
export function takeHandoffSignIn(state: string) {
  const signedInFor = tabStorage.read(HANDOFF_SIGN_IN_KEY)
  tabStorage.write(HANDOFF_SIGN_IN_KEY, null)
  return signedInFor === state
}
