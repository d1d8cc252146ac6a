export type Direction = 'ltr' | 'rtl'

const LETTERS = /\p{L}/gu
export const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/

/** Number of letters needed for a certain decision. */
const ENOUGH = 24
/** "The sources …" begins a sentence, "Visual Studio …" and "npm run …" may be names in a Persian one. */
const LATIN_SENTENCE = /^\P{L}*\p{Lu}\p{Ll}* \p{Ll}+ /u

/** Words that don't occur in names. */
const ENGLISH = /\b(?:the|an?|is|are|means?|of|to|and|with|for|in|on|how|what|my|your)\b/i

/** The same in Persian and Arabic. */
const PERSIAN_OR_ARABIC =
  /(?<!\p{L})(?:و|یا|از|به|در|را|با|که|برای|این|است|نیست|شد|في|من|على|إلى|هو|هي|هل|لا)(?!\p{L})/u

/** They may be in another language than the text around them. */
const ASIDES = /"[^"]*"|“[^”]*”|«[^»]*»|\([^()\u0590-\u08ff]*\)|\S*(?:@|:\/\/)\S+/g

/**
 * Detects a text's direction. Undefined: inherit. Persian lines often begin with a Latin name, so the
 * first letter isn't decisive, and only text clearly in another script differs from the text `around` it.
 * Short texts that are still streaming stay undefined.
 */
export function textDirection(text: string, around?: Direction, waits = false): Direction | undefined {
  const start = text.slice(0, 400)
  const ownWords = start.replace(ASIDES, ' ')
  // Only the text before the first right-to-left letter, since later English may be a quoted phrase.
  const isEnglish = ENGLISH.test(ownWords.split(RIGHT_TO_LEFT, 1)[0]!)
  const letters = (isEnglish || RIGHT_TO_LEFT.test(ownWords) ? ownWords : start).match(LETTERS)
  if (!letters) return undefined
  if (/؟\s*$/.test(text) || (around === 'rtl' && !isEnglish && /[،؛؟]/.test(text))) return 'rtl'
  const rightToLeft = letters.filter((letter) => RIGHT_TO_LEFT.test(letter)).length
  const leftToRight = letters.length - rightToLeft
  const isSure = letters.length >= ENOUGH || !waits || LATIN_SENTENCE.test(text)
  const beginsRightToLeft = RIGHT_TO_LEFT.test(letters[0]!)

  if (around === 'rtl') {
    const isForeign = leftToRight > rightToLeft * (isEnglish ? 1 : 4)
    return isSure && !beginsRightToLeft && isForeign ? 'ltr' : 'rtl'
  }
  if (around === 'ltr') {
    const isLikely = beginsRightToLeft || (!isEnglish && PERSIAN_OR_ARABIC.test(ownWords))
    return isSure && rightToLeft >= leftToRight * (isLikely ? 1 : 4) ? 'rtl' : 'ltr'
  }
  if (beginsRightToLeft || rightToLeft > leftToRight) return 'rtl'
  return isSure ? 'ltr' : undefined
}

/** The direction of a list, a table or lines. In a Persian text it is left to right only without any Persian words. */
export const directionOfRows = (words: string, around?: Direction, waits = true) =>
  around === 'rtl' && RIGHT_TO_LEFT.test(words) ? around : textDirection(words, around, waits)
