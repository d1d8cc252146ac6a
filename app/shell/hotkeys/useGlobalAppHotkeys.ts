import { useRouter } from 'vue-router'
import { useLocale } from '@/foundation/i18n/i18n'
import { useSearchOverlay } from '@/foundation/overlays/useSearchOverlay'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'
import { useColorMode } from '@/foundation/preferences/useColorMode'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useGlobalHotkeys } from './useGlobalHotkeys'

/** Keys that work from the first moment on. */
export function useGlobalAppHotkeys() {
  const router = useRouter()
  const { code, locales, setLocale } = useLocale()
  const { toggleSidebar } = useSidebar()
  const { openSearch } = useSearchOverlay()
  const { openSettings } = useSettingsOverlay()
  const { preference, value: colorMode } = useColorMode()

  useGlobalHotkeys({
    'toggle-language'() {
      const next = locales.findIndex((locale) => locale.code === code.value) + 1
      void setLocale(locales[next % locales.length]!.code)
    },
    'toggle-theme'() {
      preference.value = colorMode.value === 'dark' ? 'light' : 'dark'
    },
    'toggle-sidebar': toggleSidebar,
    'new-chat': () => void router.push('/chat'),
    'open-settings': () => void openSettings(),
    'search-conversations': () => void openSearch(),
    'open-playground': () => void router.push('/playground'),
  })
}
