/** Opens the Brain overlay at a Brain, or at one of its entries. */
export function brainOverlayHash(brainId: string, entryId?: string | null): string {
  const place = entryId ? [brainId, entryId] : [brainId]
  return `#brains/${place.map(encodeURIComponent).join('/')}`
}
