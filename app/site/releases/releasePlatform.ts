import { translate } from '@/foundation/i18n/i18n'
import { usePlatform } from '@/foundation/platform/usePlatform'
import type { ReleasePlatform } from './releaseNotes'

export function detectReleasePlatform(): ReleasePlatform {
  const { isAndroidShell, isIosShell, isElectron } = usePlatform()
  if (isAndroidShell) return 'android'
  if (isIosShell) return 'ios'
  return isElectron ? 'desktop' : 'web'
}

export function releasePlatformLabel(platform: ReleasePlatform): string {
  return { web: '', android: 'Android', ios: 'iOS', desktop: translate('release-platform-desktop') }[platform]
}
