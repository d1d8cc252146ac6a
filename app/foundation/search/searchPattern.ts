import { foldSearchText, IGNORED_MARKS } from './foldSearchText'

/** Latin letters, Arabic letters and digits, Vietnamese letters, raised and lowered digits, full-width characters. */
const FOLDED_RANGES = [
  [0xb2, 0x24f],
  [0x622, 0x6f9],
  [0x1e00, 0x1eff],
  [0x2070, 0x209c],
  [0xff01, 0xff5e],
] as const

/** Longer queries are cut, since the regular expression would be too large. */
const MAX_LETTERS = 500

let spellings: Map<string, string> | undefined

/** A regular expression that finds the query in unfolded text, in any spelling, or each of its words. */
export function searchPattern(query: string, find: 'query' | 'words' = 'query') {
  spellings ??= findSpellings()
  const letters = [...foldSearchText(query)].slice(0, MAX_LETTERS).map((letter, index, all) => {
    if (letter === ' ' && find === 'words') return '|'
    if (letter === ' ') return `${all[index - 1] === 'ه' ? '(?:[\\s\\u200c]+[یيى])?' : ''}[\\s\\u200c]+`
    // The space takes the half-spaces before it. If both could, a long run of them would take minutes.
    const ignored = all[index + 1] === ' ' ? IGNORED_MARKS : `${IGNORED_MARKS}\\u200c`
    return `[\\u{${letter.codePointAt(0)!.toString(16)}}${spellings!.get(letter) ?? ''}][${ignored}]*`
  })
  return new RegExp(letters.join(''), 'giu')
}

/** Returns a predicate: does one of the texts contain the query? Always true for an empty query. */
export function createTextSearch(query: string) {
  const pattern = searchPattern(query)
  // Joins half-width kana and their marks, and the marks that Macs write apart in file names.
  const isFound = (text?: string | null) => (text ?? '').normalize('NFKC').search(pattern) >= 0
  return (...texts: (string | null | undefined)[]) => texts.some(isFound)
}

/** For each letter, the characters that fold to it. */
function findSpellings() {
  const found = new Map<string, string>()
  const characters = FOLDED_RANGES.flatMap(([first, last]) =>
    Array.from({ length: last - first + 1 }, (_, at) => String.fromCharCode(first + at)),
  )
  // Folding them together is 20 times faster than one by one.
  for (const [at, letter] of foldSearchText(characters.join('\0')).split('\0').entries()) {
    if (letter !== characters[at]) found.set(letter, (found.get(letter) ?? '') + characters[at])
  }
  return found
}
