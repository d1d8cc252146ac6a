import { keepLocale } from '@/foundation/i18n/keptLocale'
import type { Locale } from '@/foundation/i18n/locales'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useUpdateCurrentUserMutation } from './userProfile'

/** Switches the language for good: on this device, and in the profile, which wins at the next start. */
export function useChooseLanguage() {
  const { mutateAsync: updateProfile } = useUpdateCurrentUserMutation()
  const { toast } = useHapticToast()

  /** When the profile refuses, its language comes back through `useLocaleCookieSync`. */
  async function chooseLanguage({ code, language }: Locale) {
    await keepLocale(code)
    await updateProfile({ locale: language }).catch((error) => toast.error(errorText(error)))
  }

  return { chooseLanguage }
}
