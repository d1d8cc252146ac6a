import { decodeSegment } from '@/foundation/overlays/overlayHash'

const LEGACY_HASH_PREFIX = '#m/'

/** Slashes in names aren't encoded and create several path segments. */
export function modelPagePath(name?: string | null): string {
  return name ? `/models/${name.split('/').map(encodeURIComponent).join('/')}` : '/models'
}

export function modelNameFromRouteParam(param: string | string[] | undefined): string | null {
  return (Array.isArray(param) ? param.filter(Boolean).join('/') : param) || null
}

/** Older links named the model in the hash. */
export function parseLegacyModelHash(hash: string): string | null {
  return hash.startsWith(LEGACY_HASH_PREFIX) ? decodeSegment(hash.slice(LEGACY_HASH_PREFIX.length)) : null
}
