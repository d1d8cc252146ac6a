/** A letter and a colour that a site always keeps. */
export function sourceMonogram(host: string): { letter: string; hue: number } {
  const letter = host.match(/[\p{L}\p{N}]/u)?.[0].toUpperCase() ?? '?'
  let hash = 2166136261
  for (let index = 0; index < host.length; index++)
    hash = Math.imul(hash ^ host.charCodeAt(index), 16777619) >>> 0
  return { letter, hue: hash % 360 }
}
