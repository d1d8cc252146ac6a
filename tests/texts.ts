import { readTexts, textFiles } from '../scripts/vite-room-texts'

/** What people read under a key, so that one journey can be walked in every language. */
export function textsOf(locale: string): (key: string) => string {
  const texts: Record<string, string> = Object.assign({}, ...textFiles(locale).map(readTexts))
  return (key) => {
    if (!texts[key]) throw new Error(`No text "${key}" in ${locale}`)
    return texts[key]
  }
}
