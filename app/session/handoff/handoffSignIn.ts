const HANDOFF_SIGN_IN_KEY = 'ombrix:handoff-sign-in'

/** Notes that this tab signs in for a shell's request; only then may the question "continue as …?" be skipped. */
export function markHandoffSignIn(state: string) {
  try {
    sessionStorage.setItem(HANDOFF_SIGN_IN_KEY, state)
  } catch {
    // The question is asked then.
  }
}

/** True once for the request that this tab signed in for. */
export function takeHandoffSignIn(state: string) {
  try {
    const signedInFor = sessionStorage.getItem(HANDOFF_SIGN_IN_KEY)
    sessionStorage.removeItem(HANDOFF_SIGN_IN_KEY)
    return signedInFor === state
  } catch {
    return false
  }
}
