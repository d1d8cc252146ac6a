import { useRouter } from 'vue-router'
import { nextLocale } from '@/foundation/i18n/i18n'
import { saveLocale } from '@/foundation/i18n/savedLocale'
import { useSearchOverlay } from '@/foundation/overlays/useSearchOverlay'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'
import { useColorMode } from '@/foundation/preferences/useColorMode'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useAuthState } from '@/session/state/useAuthState'
import { useGlobalHotkeys } from './useGlobalHotkeys'

/** Keys that work from the first moment on. */
export function useGlobalAppHotkeys() {
  const router = useRouter()
  const { toggleSidebar, closeDrawer } = useSidebar()
  const { openSearch } = useSearchOverlay()
  const { openSettings } = useSettingsOverlay()
  const { toggleColorMode } = useColorMode()
  const { isAuthenticated } = useAuthState()

  useGlobalHotkeys({
    // Signed-in users also have a language in their profile, see `useGlobalChatHotkeys`.
    'toggle-language': () => !isAuthenticated.value && void saveLocale(nextLocale().code),
    'toggle-theme': toggleColorMode,
    'toggle-sidebar': toggleSidebar,
    'new-chat': () => {
      closeDrawer()
      void router.push('/chat')
    },
    'open-settings': () => void openSettings(),
    'search-conversations': () => void openSearch(),
    'open-playground': () => void router.push('/playground'),
  })
}
