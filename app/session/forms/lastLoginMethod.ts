import { ref } from 'vue'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'

const LAST_LOGIN_METHOD_KEY = 'ombrix:last-login-method'
const PENDING_LOGIN_METHOD_KEY = 'ombrix:pending-login-method'
const LOGIN_METHODS = ['apple', 'email', 'google', 'github', 'passkey'] as const

export type LoginMethod = (typeof LOGIN_METHODS)[number]

const lastLoginMethod = ref<LoginMethod>()

/** How the last person on this browser signed in, so that the page can point at it. */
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

/** Written before the browser leaves for a provider; nothing when the attempt failed on this side. */
export function setPendingLoginMethod(method: LoginMethod | undefined) {
  tabStorage.write(PENDING_LOGIN_METHOD_KEY, method ?? null)
}

/** The provider's sign-in went through: it becomes the last method. */
export function promotePendingLoginMethod() {
  const pending = known(tabStorage.read(PENDING_LOGIN_METHOD_KEY))
  setPendingLoginMethod(undefined)
  if (pending) useLastLoginMethod().setLastLoginMethod(pending)
  return pending
}

const known = (text: string | null) => LOGIN_METHODS.find((method) => method === text)
