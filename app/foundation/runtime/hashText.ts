/** 32-bit FNV-1a. Pass the hash of an earlier text to go on with it. */
export function hashText(text: string, hash = 2166136261): number {
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
  }
  return hash >>> 0
}
