import { useRouter } from 'vue-router'
import { useLocale } from '../foundation/i18n'
import { useColorMode } from '../foundation/useColorMode'
import { useGlobalHotkeys } from './useGlobalHotkeys'

/** Keys that change the application itself. */
export function useGlobalAppHotkeys() {
  const router = useRouter()
  const { code, locales, setLocale } = useLocale()
  const { preference, value: colorMode } = useColorMode()

  useGlobalHotkeys({
    'toggle-language'() {
      const next = locales.findIndex((locale) => locale.code === code.value) + 1
      void setLocale(locales[next % locales.length]!.code)
    },
    'toggle-theme'() {
      preference.value = colorMode.value === 'dark' ? 'light' : 'dark'
    },
    'open-playground': () => void router.push('/playground'),
  })
}
