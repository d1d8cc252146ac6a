import { deviceStorage } from '@/foundation/preferences/storage'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

export const LAST_CONFIRMED_UID_KEY = 'ombrix:last-confirmed-uid'

export const readLastConfirmedUid = () => deviceStorage.read(LAST_CONFIRMED_UID_KEY) ?? ''
export const writeLastConfirmedUid = (uid: string) => deviceStorage.write(LAST_CONFIRMED_UID_KEY, uid || null)

/** Shells show the last user's cached data before the session is read. Browser tabs wait for it. */
export function isOptimisticIdentityBootEnabled() {
  const { OPTIMISTIC_IDENTITY_BOOT: mode, IS_CAPACITOR: isPhoneBuild } = runtimeConfig()
  if (mode === 'TRUE') return true
  if (mode === 'FALSE') return false
  return isPhoneBuild === true || navigator.userAgent.toLowerCase().includes('electron')
}
