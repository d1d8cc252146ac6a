/** djb2 over UTF-16 code units. */
export function seedHash(seed: string): number {
  let hash = 5381
  for (let index = 0; index < seed.length; index++)
    hash = (Math.imul(hash, 33) + seed.charCodeAt(index)) >>> 0
  return hash
}
