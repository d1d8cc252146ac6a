import { compareVersions } from '@/foundation/platform/compareVersions'
import type { PhoneShell, StoreUpdateInfo } from '@/foundation/platform/phoneShell'
import type { UpdateOffer } from '../prompt/updateLedger'

export function mapStoreUpdateInfo(
  info: StoreUpdateInfo,
  platform: PhoneShell['platform'],
): UpdateOffer | null {
  if (!info.isAvailable) return null
  if (platform === 'ios') {
    const version = info.availableVersionName?.trim()
    const isNewer = version && compareVersions(version, info.currentVersionName ?? '') > 0
    return isNewer ? { build: version, version } : null
  }
  const available = Number(info.availableVersionCode)
  if (!Number.isFinite(available) || available <= Number(info.currentVersionCode)) return null
  return {
    build: String(available),
    version: null,
    priority: info.priority,
    stalenessDays: info.stalenessDays,
  }
}

/** The store of the country where the device's language is most likely spoken: IR for Persian. */
export function storeCountry(language: string): string | undefined {
  try {
    return new Intl.Locale(language || 'en-US').maximize().region?.match(/^[A-Z]{2}$/)?.[0]
  } catch {
    return undefined
  }
}
