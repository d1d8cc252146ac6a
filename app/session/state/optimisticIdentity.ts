import { deviceStorage } from '@/foundation/preferences/storage'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

export const LAST_CONFIRMED_UID_KEY = 'ombrix:last-confirmed-uid'

export const readLastConfirmedUid = () => deviceStorage.read(LAST_CONFIRMED_UID_KEY) ?? ''
export const writeLastConfirmedUid = (uid: string) => deviceStorage.write(LAST_CONFIRMED_UID_KEY, uid || null)

/** The shells show the last person's cached data at once; a browser tab reads the session first. */
export function isOptimisticIdentityBootEnabled() {
  const { OPTIMISTIC_IDENTITY_BOOT: mode, IS_CAPACITOR: isPhoneBuild } = runtimeConfig()
  if (mode === 'TRUE') return true
  if (mode === 'FALSE') return false
  return isPhoneBuild === true || navigator.userAgent.toLowerCase().includes('electron')
}
