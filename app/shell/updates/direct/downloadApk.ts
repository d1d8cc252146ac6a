/*
 * Brings the manifest's package into the cache, by reuse if an earlier file passes the check,
 * otherwise by the transfer plugin, with native HTTP as the second try. Both routes write to the
 * path from `apkCachePath`, and one check afterwards judges the result of either. A fault is
 * thrown to the caller, which has to remove the file.
 */
import type { PhoneShell } from '@/foundation/platform/phoneShell'
import { useUpdateLog } from '../prompt/updateLog'
import { APK_FOLDER, apkCachePath, cachedSize, findApkFault } from './apkCache'
import type { ApkManifest } from './apkManifest'

/** A fraction from 0 to 1; null while it isn't known. */
type OnProgress = (fraction: number | null) => void

/** Resolves when the manifest's package lies whole in the cache. */
export async function downloadApk(phone: PhoneShell, manifest: ApkManifest, onProgress: OnProgress) {
  const { record } = useUpdateLog('android')
  const { cache } = phone
  const path = apkCachePath(manifest)

  const cachedBytes = await cachedSize(cache, path)
  if (cachedBytes > 0) {
    // Without size and digest, an incomplete file can't be detected.
    const canBeProved = manifest.size !== null || manifest.sha256 !== null
    // The digest or size must exist before the check counts; a file that can't be proved whole is
    // fetched again.
    if (canBeProved && !(await findApkFault(cache, manifest))) {
      record('good', 'reusing the APK already on disk', { bytes: cachedBytes, path })
      return
    }
    record('warn', 'partial file discarded', { bytes: cachedBytes, wanted: manifest.size })
    await cache.remove(path)
  }

  const startedAt = Date.now()
  // A failure here is ignored, because the check after the download decides.
  await cache.makeFolder(APK_FOLDER).catch(() => {})
  try {
    await downloadByTransfer(phone, manifest, onProgress)
  } catch {
    // The fallback reports no progress, so the last fraction of the refused transfer is cleared.
    onProgress(null)
    await downloadByHttp(phone, manifest)
  }

  const bytes = await cachedSize(cache, path)
  // A download call that resolves isn't enough: the file on disk must pass too.
  const fault = await findApkFault(cache, manifest)
  if (fault) {
    record('bad', `${fault} check failed`, { bytes, wanted: manifest.size })
    throw new Error('The download did not complete')
  }
  record('good', 'download complete', { bytes, ms: Date.now() - startedAt })
}

async function downloadByTransfer(
  { cache, transfer }: PhoneShell,
  manifest: ApkManifest,
  onProgress: OnProgress,
) {
  const target = await cache.uriOf(apkCachePath(manifest))
  useUpdateLog('android').record('info', 'download via plugin', { url: manifest.url, target })
  // If the server gives no total, the manifest's size stands in. Without either, the total is 0
  // and the fraction null.
  const stopListening = transfer.onProgress(({ type, bytes, total, isTotalKnown }) => {
    if (type === 'download') onProgress(fractionOf(bytes, isTotalKnown ? total : (manifest.size ?? 0)))
  })
  try {
    await transfer.download({ url: manifest.url, target })
  } finally {
    // Runs after a failure as well, so late events can't report progress during the fallback.
    stopListening()
  }
}

async function downloadByHttp({ cache, http }: PhoneShell, manifest: ApkManifest) {
  useUpdateLog('android').record('info', 'download via native http fallback', {
    url: manifest.url,
    reason:
      'file-transfer refused — expected on Android 7-10, where it asks for storage permissions we do not declare',
  })
  // The whole package arrives as one base64 string, which `cache.write` receives unchanged.
  const { status, data } = await http.get({
    url: manifest.url,
    connectTimeout: 60_000,
    readTimeout: 120_000,
    responseType: 'base64',
  })
  if (status < 200 || status > 299) throw new Error(`Download failed with ${status}`)
  if (typeof data !== 'string' || !data) throw new Error('Download returned no data')
  await cache.write(apkCachePath(manifest), data)
}

function fractionOf(bytes: number, total: number) {
  // 50 of 200 bytes gives 0.25, and 210 of 200 is capped at 1. A total of 0 gives null instead of
  // a division by zero.
  const isKnown = Number.isFinite(bytes) && Number.isFinite(total) && total > 0
  return isKnown ? Math.min(1, Math.max(0, bytes / total)) : null
}
