import { hashText } from '@/foundation/runtime/hashText'

/** A letter and a colour that a site always keeps. */
export function sourceMonogram(host: string): { letter: string; hue: number } {
  const letter = host.match(/[\p{L}\p{N}]/u)?.[0].toUpperCase() ?? '?'
  return { letter, hue: hashText(host) % 360 }
}
