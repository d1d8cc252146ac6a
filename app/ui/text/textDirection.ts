export type Direction = 'ltr' | 'rtl'

const LETTERS = /\p{L}/gu
export const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/

/** So many letters tell a text's direction for sure. */
const ENOUGH = 24
/** "The sources …" begins a sentence, "Visual Studio …" and "npm run …" may be names in a Persian one. */
const LATIN_SENTENCE = /^\P{L}*\p{Lu}\p{Ll}* \p{Ll}+ /u

/** Words that no name in a Persian sentence has. */
const ENGLISH = /\b(?:the|an?|is|are|means?|of|to|and|with|for|in|on|how|what|my|your)\b/i

/**
 * The direction of a text by its letters; `undefined` follows the surroundings. In a Persian answer many lines
 * begin with a Latin name, so a Latin first letter decides nothing, and only what is clearly in another script
 * turns against the text `around` it. Its punctuation tells more than the names in it. A short text that is still
 * growing, or one of several items, waits.
 */
export function textDirection(text: string, around?: Direction, waits = false): Direction | undefined {
  const letters = text.slice(0, 400).match(LETTERS)
  if (!letters) return undefined
  // Further on, it may be an English phrase that a Persian text explains.
  const isEnglish = ENGLISH.test(text.split(RIGHT_TO_LEFT, 1)[0]!)
  if (/؟\s*$/.test(text) || (around === 'rtl' && !isEnglish && /[،؛؟]/.test(text))) return 'rtl'
  const rightToLeft = letters.filter((letter) => RIGHT_TO_LEFT.test(letter)).length
  const leftToRight = letters.length - rightToLeft
  const isSure = letters.length >= ENOUGH || !waits || LATIN_SENTENCE.test(text)
  const beginsRightToLeft = RIGHT_TO_LEFT.test(letters[0]!)

  if (around === 'rtl') {
    const isForeign = leftToRight > rightToLeft * (isEnglish ? 1 : 4)
    return isSure && !beginsRightToLeft && isForeign ? 'ltr' : 'rtl'
  }
  if (around === 'ltr')
    return isSure && rightToLeft > leftToRight * (beginsRightToLeft ? 1 : 4) ? 'rtl' : 'ltr'
  if (beginsRightToLeft || rightToLeft > leftToRight) return 'rtl'
  return isSure ? 'ltr' : undefined
}

/** The side of a list or table. In a Persian text it turns only when nothing in it is Persian. */
export const directionOfRows = (words: string, around?: Direction) =>
  around === 'rtl' && RIGHT_TO_LEFT.test(words) ? around : textDirection(words, around, true)
