import { useIsMutating } from '@tanstack/vue-query'
import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { useLocale } from '@/foundation/i18n/i18n'
import { useAppVersion } from '@/foundation/platform/useAppVersion'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { useCurrentUserProfileQuery } from '@/server-state/account/userProfile'
import { useAuthState } from '@/session/state/useAuthState'
import { supportErrorText } from '../desk/supportErrorText'
import { SUPPORT_SEND_KEY, useSupportSendMutation } from '../desk/supportQueries'
import type { SupportContext } from './supportText'

/** Sends support messages and keeps the last error text. */
export function useSupportSender() {
  const { mutateAsync, error } = useSupportSendMutation()
  // Includes requests started before the overlay was reopened.
  const running = useIsMutating({ mutationKey: SUPPORT_SEND_KEY })
  const context = useSupportContext()

  function send(body: string, ticketId: string | null) {
    const { name, email } = context.value
    return mutateAsync({ body, ticketId, traits: { name, email } })
  }

  return {
    context,
    send,
    isSending: computed(() => running.value > 0),
    failure: computed(() => error.value && supportErrorText(error.value)),
  }
}

function useSupportContext() {
  const { user, uid } = useAuthState()
  const { data: profile } = useCurrentUserProfileQuery()
  const { version } = useAppVersion()
  const { code } = useLocale()
  const route = useRoute()
  return computed<SupportContext>(() => ({
    name: (profile.value ?? user.value)?.name.trim() || undefined,
    email: (profile.value ?? user.value)?.email.trim() || undefined,
    uid: uid.value,
    appVersion: version.value,
    platform: platformWord(),
    locale: code.value,
    page: route.path,
    userAgent: navigator.userAgent,
  }))
}

function platformWord() {
  const { isCapacitor, isElectron, isInstalledPWA, nativePlatform } = usePlatform()
  if (isCapacitor) return nativePlatform
  if (isElectron) return 'desktop'
  return isInstalledPWA ? 'pwa' : 'web'
}
