const LETTERS = /\p{L}/gu
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/

/** So many letters must have come before a growing text is sure to be left to right. */
const ENOUGH_TO_TELL = 24

/**
 * The direction of a paragraph by its letters. Persian answers often begin a paragraph with a Latin name, so
 * the first letter alone doesn't decide. `undefined` follows the surroundings.
 */
export function textDirection(text: string, isGrowing = false): 'ltr' | 'rtl' | undefined {
  const letters = text.slice(0, 400).match(LETTERS)
  if (!letters) return undefined
  if (RIGHT_TO_LEFT.test(letters[0]!)) return 'rtl'
  const rightToLeft = letters.filter((letter) => RIGHT_TO_LEFT.test(letter)).length
  if (rightToLeft > letters.length / 2) return 'rtl'
  return isGrowing && letters.length < ENOUGH_TO_TELL ? undefined : 'ltr'
}
