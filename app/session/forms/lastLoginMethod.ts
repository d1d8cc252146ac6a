import { ref } from 'vue'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'

const LAST_LOGIN_METHOD_KEY = 'ombrix:last-login-method'
const PENDING_LOGIN_METHOD_KEY = 'ombrix:pending-login-method'
const LOGIN_METHODS = ['apple', 'email', 'google', 'github', 'passkey'] as const

export type LoginMethod = (typeof LOGIN_METHODS)[number]

const lastLoginMethod = ref<LoginMethod>()

/** The sign-in method last used in this browser, to highlight it. */
export function useLastLoginMethod() {
  function loadLastLoginMethod() {
    lastLoginMethod.value = known(deviceStorage.read(LAST_LOGIN_METHOD_KEY))
    return lastLoginMethod.value
  }

  function setLastLoginMethod(method: LoginMethod) {
    lastLoginMethod.value = method
    deviceStorage.write(LAST_LOGIN_METHOD_KEY, method)
  }

  return { lastLoginMethod, loadLastLoginMethod, setLastLoginMethod }
}

/** Set before redirecting to a provider. Undefined clears it after a failed attempt. */
export function setPendingLoginMethod(method: LoginMethod | undefined) {
  tabStorage.write(PENDING_LOGIN_METHOD_KEY, method ?? null)
}

/** Called after a successful sign-in. */
export function promotePendingLoginMethod() {
  const pending = known(tabStorage.read(PENDING_LOGIN_METHOD_KEY))
  setPendingLoginMethod(undefined)
  if (pending) useLastLoginMethod().setLastLoginMethod(pending)
  return pending
}

const known = (text: string | null) => LOGIN_METHODS.find((method) => method === text)
