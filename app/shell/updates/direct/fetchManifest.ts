/*
 * Reads the two facts an update decision needs: the newest manifest from the server and the
 * version code of the installed app. Both readers log a failure and return null instead of
 * throwing, so a caller can await them without a catch.
 */
import type { PhoneShell } from '@/foundation/platform/phoneShell'
import { useUpdateLog } from '../prompt/updateLog'
import { type ApkManifest, parseApkManifest, positiveInteger } from './apkManifest'

const MANIFEST_TIMEOUT_MS = 15_000

/** Null when there is no readable manifest; the update log says why. */
export async function fetchManifest({ http }: PhoneShell, manifestUrl: string): Promise<ApkManifest | null> {
  const { record } = useUpdateLog('android')
  const startedAt = Date.now()
  record('info', 'fetching manifest (native http)', manifestUrl)
  try {
    // The start time in the query makes the address differ between requests, so a cache keyed by
    // address has no old answer to give. An address that already has a query gets `&` instead of a
    // second `?`.
    const { status, data } = await http.get({
      url: `${manifestUrl}${manifestUrl.includes('?') ? '&' : '?'}_=${startedAt}`,
      headers: { Accept: 'application/json', 'Cache-Control': 'no-cache' },
      connectTimeout: MANIFEST_TIMEOUT_MS,
      readTimeout: MANIFEST_TIMEOUT_MS,
      responseType: 'json',
    })
    if (status < 200 || status > 299) {
      record('bad', `manifest HTTP ${status}`, { ms: Date.now() - startedAt })
      return null
    }
    // The body may arrive parsed or as text. Text that isn't JSON passes through unchanged, and
    // `parseApkManifest` then refuses it for not being an object.
    const manifest = parseApkManifest(parsedIfText(data), manifestUrl)
    if (!manifest) record('bad', 'manifest rejected as unreadable', data)
    return manifest
  } catch (error) {
    record('bad', 'manifest request failed', {
      ms: Date.now() - startedAt,
      error: error instanceof Error ? error.message : error,
      hint: 'DNS, offline, TLS, or the 15s timeout — the request is native, so not CORS',
    })
    return null
  }
}

export async function readInstalledCode({ app }: PhoneShell): Promise<number | null> {
  const { record } = useUpdateLog('android')
  try {
    const { build, version } = await app.getInfo()
    // A build that isn't a positive number also gives null, which `isManifestOfferable` answers
    // with no offer.
    const code = positiveInteger(build)
    record('info', 'installed build read', { code, version })
    return code
  } catch (error) {
    record('bad', 'could not read the installed build', error)
    return null
  }
}

function parsedIfText(data: unknown): unknown {
  try {
    return typeof data === 'string' ? JSON.parse(data) : data
  } catch {
    return data
  }
}
