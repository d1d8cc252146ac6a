import { watch } from 'vue'
import { readSavedLocale } from '@/foundation/i18n/savedLocale'
import { forgetVisitedPages } from '@/foundation/navigation/useGoBack'
import { clearPersistedSelections } from '@/foundation/preferences/persistedSelection'
import { resetAllPreferences } from '@/foundation/preferences/preferences'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { useService } from '@/foundation/runtime/services'
import { refusal } from './client/unauthorizedHandler'
import { promotePendingLoginMethod } from './forms/lastLoginMethod'
import { forgetContact } from './forms/savedContact'
import {
  LAST_CONFIRMED_UID_KEY,
  readLastConfirmedUid,
  writeLastConfirmedUid,
} from './state/optimisticIdentity'
import { readSession } from './state/readSession'
import { classifySession, settledUidOf } from './state/sessionSnapshot'
import { hasSignedOut, notifyOwnerChange, notifyUserDeparture, rememberSignOut } from './state/userDeparture'
import { rememberUserLanguage } from './state/userLanguage'

/** The user whose preferences this device holds, also after their session has expired. */
const CHOICES_OWNER_KEY = 'ombrix:choices-owner'

/** True if the last user of this device hasn't signed out. */
export const hasLapsedSession = () => Boolean(deviceStorage.read(CHOICES_OWNER_KEY))

/** The last user of this tab, whose data its session storage holds. */
const TAB_OWNER_KEY = 'ombrix:tab-owner'
const FIRST_RETRY_MS = 1_000
const LAST_RETRY_MS = 10_000

/** When the user changes, removes the previous user's data and leaves protected pages. */
export const startSessionLifecycle: StartStep = ({ router }) => {
  const session = useService('$session')
  const tokens = useService('$accessTokenManager')
  // Includes the user of the last visit, whose session may have expired since. Another tab may have changed
  // the user while this one showed another site.
  let previousUid = tabStorage.read(TAB_OWNER_KEY) ?? readLastConfirmedUid()
  let choicesOwner = deviceStorage.read(CHOICES_OWNER_KEY) ?? previousUid
  if (previousUid && previousUid !== choicesOwner) clearPersistedSelections({ keepStored: true })
  let hasSettled = false
  // If the first page fails, the error page shows why.
  const firstPage = router.isReady().catch(() => {})

  watch(
    () => settledUidOf(session.value),
    (uid) => {
      if (uid === null) return
      writeLastConfirmedUid(uid)
      tabStorage.write(TAB_OWNER_KEY, uid || null)
      if (uid) {
        promotePendingLoginMethod()
        forgetContact()
        rememberSignOut(null)
      }
      if (previousUid && previousUid !== uid) forgetUser(previousUid)
      if (uid || hasSignedOut(choicesOwner)) handOverChoices(uid)
      if (previousUid !== uid && (uid || hasSignedOut(previousUid))) notifyOwnerChange(uid)
      if (uid && (previousUid !== uid || !readSavedLocale()))
        rememberUserLanguage(session.value.data?.user.locale)
      // Prefetched, to save a round trip at the first API call.
      if (uid) tokens.getToken().catch(() => {})
      if (!uid && !refusal.isHandled) void leaveGuardedPage(hasSignedOut(previousUid))
      if (hasSettled && uid && previousUid && previousUid !== uid) void leavePreviousPlace()
      // The sign-in page was opened while the server was down.
      if (uid && !hasSettled) void leaveGuestPage()
      previousUid = uid
      hasSettled = true
    },
    { immediate: true, flush: 'sync' },
  )

  // Follows a sign-in in another tab.
  window.addEventListener('storage', async ({ key, newValue }) => {
    if (key !== LAST_CONFIRMED_UID_KEY || (newValue ?? '') === settledUidOf(session.value)) return
    if ((await readSession()) === 'present') await leaveGuestPage()
  })

  // Going back can bring a whole page back to life, as it was before other tabs changed the user.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted || readLastConfirmedUid() === previousUid) return
    document.body.hidden = true
    // Nobody is asked about the uploads of somebody else.
    window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), { capture: true })
    location.reload()
  })

  // Retries while the server is down.
  let retryDelay = FIRST_RETRY_MS
  async function readAgain() {
    if (classifySession(session.value) !== 'errored') return
    // A guest page may have opened meanwhile.
    if ((await readSession()) === 'present') await leaveGuestPage()
  }
  window.addEventListener('online', () => {
    retryDelay = FIRST_RETRY_MS
    readAgain()
  })
  watch(
    () => classifySession(session.value),
    (state) => {
      if (state === 'present' || state === 'absent') retryDelay = FIRST_RETRY_MS
      if (state !== 'errored') return
      setTimeout(readAgain, retryDelay)
      retryDelay = Math.min(retryDelay * 2, LAST_RETRY_MS)
    },
    { immediate: true, flush: 'sync' },
  )

  function forgetUser(uid: string) {
    tokens.clear()
    void useService('$sessionTeardown').purgeUser(uid)
    forgetVisitedPages()
    notifyUserDeparture(uid)
  }

  function handOverChoices(uid: string) {
    if (choicesOwner && choicesOwner !== uid) {
      const hasAnotherTabDoneIt = (deviceStorage.read(CHOICES_OWNER_KEY) ?? choicesOwner) !== choicesOwner
      if (!hasAnotherTabDoneIt) resetAllPreferences()
      clearPersistedSelections({ keepStored: hasAnotherTabDoneIt })
    }
    choicesOwner = uid
    deviceStorage.write(CHOICES_OWNER_KEY, uid)
  }

  /** The address of an open page may name what only the previous user can see. */
  async function leavePreviousPlace() {
    await firstPage
    if (router.currentRoute.value.meta.guards?.includes('auth')) await router.replace('/chat')
  }

  async function leaveGuestPage() {
    await firstPage
    const { meta, path, query, hash } = router.currentRoute.value
    // Runs the guest guard, which redirects.
    if (meta.guards?.includes('guest')) await router.replace({ path, query, hash, force: true })
  }

  async function leaveGuardedPage(isSignOut: boolean) {
    await firstPage
    const { meta, fullPath } = router.currentRoute.value
    if (!meta.guards?.includes('auth') || classifySession(session.value) !== 'absent') return
    await router.replace({ path: '/auth/sign-in', query: isSignOut ? {} : { returnTo: fullPath } })
  }
}
