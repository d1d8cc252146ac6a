import { useEventListener } from '@vueuse/core'
import { computed } from 'vue'
import { useIsInsideApp } from '@/foundation/navigation/useIsInsideApp'
import { useAnnouncement } from '@/foundation/overlays/announcements'
import { deviceStorage } from '@/foundation/preferences/storage'
import { useAuthState } from '@/session/state/useAuthState'
import { RELEASE_NOTES } from '@/site/releases/catalogue'
import { filterReleasesForPlatform } from '@/site/releases/releaseNotes'
import { detectReleasePlatform } from '@/site/releases/releasePlatform'

const SEEN_KEY = 'lastReleaseVersion'

/** Announces each newest release once per device. A first visit has nothing to compare it with. */
export function useWhatsNew() {
  const announcement = useAnnouncement('whats-new')
  const { isAuthenticated } = useAuthState()
  const isInsideApp = useIsInsideApp()
  // Not `useReleaseNotes`, which would download the translated notes at every start.
  const newest = filterReleasesForPlatform(RELEASE_NOTES, detectReleasePlatform())[0]?.version ?? ''

  function markSeen() {
    announcement.withdraw()
    deviceStorage.write(SEEN_KEY, newest)
  }

  const seen = deviceStorage.read(SEEN_KEY)
  if (!seen) markSeen()
  else if (newest && newest !== seen) announcement.request()

  useEventListener('storage', ({ key, newValue }) => {
    if (key === SEEN_KEY && newValue === newest) announcement.withdraw()
  })

  const isOpen = computed(() => announcement.isShowing.value && isAuthenticated.value && isInsideApp.value)
  return { isOpen, markSeen }
}
