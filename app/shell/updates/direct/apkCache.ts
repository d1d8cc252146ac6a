import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import type { PhoneShell } from '@/foundation/platform/phoneShell'
import type { ApkManifest } from './apkManifest'

type Cache = PhoneShell['cache']

export const APK_FOLDER = 'updates'

/** Packages are tens of megabytes, so they are hashed in blocks. */
const DIGEST_BLOCK_BYTES = 512 * 1024

export const apkCachePath = ({ versionName, versionCode }: ApkManifest) =>
  `${APK_FOLDER}/Zorvan-${versionName.replace(/[^\w.-]/g, '_').slice(0, 80)}-${versionCode}.apk`

/** Zero when there is no such file. */
export const cachedSize = (cache: Cache, path: string) => cache.sizeOf(path).catch(() => 0)

/** Checks a cached file against the manifest. Returns the problem, if any. */
export async function findApkFault(cache: Cache, manifest: ApkManifest): Promise<'size' | 'digest' | null> {
  const path = apkCachePath(manifest)
  const size = await cachedSize(cache, path)
  if (size <= 0 || size !== (manifest.size ?? size)) return 'size'
  if (manifest.sha256 && manifest.sha256.toLowerCase() !== (await digestOf(cache, path, size)))
    return 'digest'
  return null
}

/** Old packages only take up room, so a failure doesn't matter. */
export async function cleanApkCache(cache: Cache, keptPath?: string) {
  const names = await cache.list(APK_FOLDER).catch(() => [])
  const paths = names.map((name) => `${APK_FOLDER}/${name}`).filter((path) => path !== keptPath)
  await Promise.allSettled(paths.map((path) => cache.remove(path)))
}

async function digestOf(cache: Cache, path: string, size: number) {
  const hash = sha256.create()
  for (let offset = 0; offset < size; offset += DIGEST_BLOCK_BYTES)
    hash.update(await cache.read(path, offset, DIGEST_BLOCK_BYTES))
  return bytesToHex(hash.digest())
}
