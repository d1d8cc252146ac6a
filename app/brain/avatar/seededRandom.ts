/** djb2 over UTF-16 code units. */
export function seedHash(seed: string): number {
  let hash = 5381
  for (let index = 0; index < seed.length; index++)
    hash = (Math.imul(hash, 33) + seed.charCodeAt(index)) >>> 0
  return hash
}

/** Mulberry32: the same state gives the same numbers in [0, 1) on every device. */
export function seededRandom(state: number): () => number {
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
