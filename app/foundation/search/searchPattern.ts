import { foldSearchText, IGNORED_MARKS } from './foldSearchText'

/** Latin letters, Arabic letters and digits, Vietnamese letters, full-width characters. */
const FOLDED_RANGES = [
  [0xc0, 0x24f],
  [0x622, 0x6f9],
  [0x1e00, 0x1eff],
  [0xff01, 0xff5e],
] as const

/** The longest query that is searched as a whole: an expression of a pasted book would be refused. */
const MAX_LETTERS = 500

let spellings: Map<string, string> | undefined

/** Finds a query in a text as it stands, whichever way either is spelled. */
export function searchPattern(query: string) {
  spellings ??= findSpellings()
  const letters = [...foldSearchText(query)]
    .slice(0, MAX_LETTERS)
    .map((letter) =>
      letter === ' '
        ? '[\\s\\u200c]+'
        : `[\\u{${letter.codePointAt(0)!.toString(16)}}${spellings!.get(letter) ?? ''}][${IGNORED_MARKS}\\u200c]*`,
    )
  return new RegExp(letters.join(''), 'giu')
}

/** Tells whether one of some texts holds the query. An empty query is in all of them. */
export function createTextSearch(query: string) {
  const pattern = searchPattern(query)
  return (...texts: (string | null | undefined)[]) => texts.some((text) => (text ?? '').search(pattern) >= 0)
}

/** For each letter, the characters that fold to it. */
function findSpellings() {
  const found = new Map<string, string>()
  const characters = FOLDED_RANGES.flatMap(([first, last]) =>
    Array.from({ length: last - first + 1 }, (_, at) => String.fromCharCode(first + at)),
  )
  // Folding them one by one takes twenty times as long.
  for (const [at, letter] of foldSearchText(characters.join('\0')).split('\0').entries()) {
    if (letter !== characters[at]) found.set(letter, (found.get(letter) ?? '') + characters[at])
  }
  return found
}
