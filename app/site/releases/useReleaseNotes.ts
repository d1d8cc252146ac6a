import { computed } from 'vue'
import { useAppVersion } from '@/foundation/platform/useAppVersion'
import { RELEASE_NOTES } from './catalogue'
import { computeReleaseStandings, filterReleasesForPlatform, localizeReleaseNotes } from './releaseNotes'
import { releaseOverlays } from './releaseOverlays'
import { detectReleasePlatform } from './releasePlatform'

/** The releases that concern this platform. Their texts are English until `isLocalized`. */
export function useReleaseNotes() {
  const platform = detectReleasePlatform()
  const { version: installedVersion } = useAppVersion()
  const overlay = releaseOverlays.use()
  // Translated before it is filtered: translations are matched by position.
  const releases = computed(() =>
    filterReleasesForPlatform(localizeReleaseNotes(RELEASE_NOTES, overlay.value), platform),
  )
  return {
    platform,
    installedVersion,
    releases,
    standings: computed(() => computeReleaseStandings(releases.value, platform, installedVersion.value)),
    latest: computed(() => releases.value.at(0)),
    isLocalized: computed(() => overlay.value !== undefined),
  }
}
