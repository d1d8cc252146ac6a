import { decodeSegment } from './overlayHash'

/** The URL hash for a Brain or one of its entries. */
export function brainOverlayHash(brainId: string, entryId?: string | null): string {
  const place = entryId ? [brainId, entryId] : [brainId]
  return `#brains/${place.map(encodeURIComponent).join('/')}`
}

export function parseBrainOverlayHash(hash: string) {
  const [, brainPart = '', entryPart = ''] = hash.match(/^#brains\/([^/]*)\/?(.*)$/) ?? []
  const brainId = decodeSegment(brainPart)
  const entryId = decodeSegment(entryPart)
  const isBroken = !brainId || (entryPart !== '' && !entryId)
  return isBroken ? { open: false, brainId: null, entryId: null } : { open: true, brainId, entryId }
}
