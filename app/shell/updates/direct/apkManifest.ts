/*
 * Turns a loosely typed manifest body into checked fields, decides whether it beats the installed
 * build, and reshapes it for the update prompt. A body whose version or package address fails is
 * refused whole, while a bad optional field only becomes null. The later steps therefore treat
 * null as unknown and needn't check the fields again.
 */
import { DAY_MS, type UpdateOffer } from '../prompt/updateLedger'

export interface ApkManifest {
  versionCode: number
  versionName: string
  url: string
  size: number | null
  sha256: string | null
  minAndroidRelease: number | null
  priority: number | null
  releasedAt: number | null
}

/**
 * `URL.hostname` keeps the brackets of an IPv6 address, so the entry needs them too.
 */
const LOOPBACK_HOSTS = ['127.0.0.1', 'localhost', '[::1]']

export function isSecureAddress(address: string): boolean {
  const url = parseUrl(address)
  return url?.protocol === 'https:' || (url?.protocol === 'http:' && LOOPBACK_HOSTS.includes(url.hostname))
}

export function parseApkManifest(body: unknown, manifestUrl: string): ApkManifest | null {
  if (typeof body !== 'object' || body === null || !isSecureAddress(manifestUrl)) return null
  const fields = body as Record<string, unknown>
  const versionCode = positiveInteger(fields.versionCode)
  const versionName = trimmed(fields.versionName)
  const url = trimmed(fields.url) && parseUrl(trimmed(fields.url), manifestUrl)
  if (!versionCode || !versionName || !url) return null
  // An origin is scheme, host and port together, so a package on another port is refused too.
  if (url.origin !== new URL(manifestUrl).origin || !isSecureAddress(url.href)) return null

  // NaN fails both range comparisons below and ends as null; 4.7 becomes 4.
  const priority = numberOf(fields.priority)
  const releasedAt = Date.parse(trimmed(fields.releasedAt))
  return {
    versionCode,
    versionName,
    url: url.href,
    size: positiveInteger(fields.size),
    sha256: trimmed(fields.sha256) || null,
    minAndroidRelease: positiveInteger(fields.minAndroidRelease),
    priority: priority >= 0 && priority <= 5 ? Math.floor(priority) : null,
    releasedAt: Number.isNaN(releasedAt) ? null : releasedAt,
  }
}

export const androidReleaseOf = (userAgent: string) =>
  positiveInteger(userAgent.match(/android\s+(\d+)/i)?.[1])

export function isManifestOfferable(
  { versionCode, minAndroidRelease }: ApkManifest,
  installedCode: number | null,
  androidRelease: number | null,
): boolean {
  // An unknown installed build blocks the offer, whereas an unknown Android release doesn't.
  if (installedCode === null || versionCode <= installedCode) return false
  return minAndroidRelease === null || androidRelease === null || androidRelease >= minAndroidRelease
}

/**
 * A release time ahead of the device clock counts as 0 days old.
 */
export function offerOf(manifest: ApkManifest, now: number): UpdateOffer {
  const { versionCode, versionName, size, priority, releasedAt } = manifest
  return {
    build: String(versionCode),
    version: versionName,
    size,
    priority: priority ?? undefined,
    stalenessDays: releasedAt === null ? undefined : Math.max(0, Math.floor((now - releasedAt) / DAY_MS)),
  }
}

export function positiveInteger(value: unknown): number | null {
  // Flooring comes before the test, so 0.5 becomes 0 and is refused, while '42.9' gives 42.
  const number = Math.floor(numberOf(value))
  return Number.isFinite(number) && number > 0 ? number : null
}

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/**
 * `Number('')` is 0, so blank text is turned into NaN first.
 */
const numberOf = (value: unknown) =>
  typeof value === 'number' ? value : Number(trimmed(value) || Number.NaN)

function parseUrl(address: string, base?: string) {
  try {
    return new URL(address, base)
  } catch {
    return null
  }
}
