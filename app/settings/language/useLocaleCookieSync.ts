import { useIsMutating } from '@tanstack/vue-query'
import { watch } from 'vue'
import { setLocale, useLocale } from '@/foundation/i18n/i18n'
import { readSavedLocale, readTabLocale, writeSavedLocale } from '@/foundation/i18n/savedLocale'
import { useCurrentUserProfileQuery, useUpdateCurrentUserMutation } from '@/server-state/account/userProfile'
import { userProfileQueryKeys } from '@/server-state/query-keys/accountQueryKeys'
import { useAuthState } from '@/session/state/useAuthState'
import { planLocaleSync } from './planLocaleSync'

/** Syncs the language between profile, cookie and interface. */
export function useLocaleCookieSync() {
  const { code, locales } = useLocale()
  const { isAuthenticated, uid } = useAuthState()
  const { data: profile } = useCurrentUserProfileQuery()
  const { mutate: updateProfile } = useUpdateCurrentUserMutation()
  const updates = useIsMutating({ mutationKey: userProfileQueryKeys.update() })
  const corrections = new Set<string>()

  if (!readSavedLocale()) writeSavedLocale(null)

  function sync() {
    if (!profile.value || updates.value > 0) return
    const sources = { profile: profile.value.locale, cookie: readSavedLocale(), current: code.value }
    const { adopt, save } = planLocaleSync(sources)
    if (adopt) writeSavedLocale(adopt)
    if (adopt && !readTabLocale()) void setLocale(adopt)
    if (!save || !isAuthenticated.value) return
    const correction = `${uid.value} ${save.reason}`
    if (corrections.has(correction)) return
    corrections.add(correction)
    updateProfile({ locale: locales.find((locale) => locale.code === save.code)!.language })
  }

  watch([() => profile.value?.locale, isAuthenticated, updates], sync, { immediate: true })
}
