import type { Locale } from '@/foundation/i18n/locales'
import { saveLocale } from '@/foundation/i18n/savedLocale'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useUpdateCurrentUserMutation } from './userProfile'

/** Saves the language on this device and in the profile, which takes precedence at the next start. */
export function useChooseLanguage() {
  const { mutateAsync: updateProfile } = useUpdateCurrentUserMutation()
  const { toast } = useHapticToast()

  /** If the request fails, `useLocaleCookieSync` restores the profile's language. */
  async function chooseLanguage({ code, language }: Locale) {
    // Its texts may take long. The profile has to follow the order of choices.
    void saveLocale(code)
    await updateProfile({ locale: language }).catch((error) => toast.error(errorText(error)))
  }

  return { chooseLanguage }
}
