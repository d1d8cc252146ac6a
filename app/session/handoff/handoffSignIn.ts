import { tabStorage } from '@/foundation/preferences/storage'

const HANDOFF_SIGN_IN_KEY = 'ombrix:handoff-sign-in'

/** Marks that this tab signs in for a shell's request, which skips the "continue as …?" prompt. */
export function markHandoffSignIn(state: string) {
  tabStorage.write(HANDOFF_SIGN_IN_KEY, state)
}

/** Returns true once for a marked request. */
export function takeHandoffSignIn(state: string) {
  const signedInFor = tabStorage.read(HANDOFF_SIGN_IN_KEY)
  tabStorage.write(HANDOFF_SIGN_IN_KEY, null)
  return signedInFor === state
}
