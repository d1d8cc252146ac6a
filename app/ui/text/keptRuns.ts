import { type Direction, RIGHT_TO_LEFT, textDirection } from './textDirection'

const D = '\\d۰-۹٠-٩'
const NUMBER = `[${D}]+(?:[.,:٫٬][${D}]+)*`
const UNIT = [
  '[pnµμmcdhkgt]?i?(?:m|g|s|l|w|v|a|j|b|n|hz|pa|wh|ah|cal|bits?|bytes?|bps|px)(?:/[a-z]{1,3})?[²³]?',
  'h|hrs?|min|in|ft|mi|oz|lbs?|mph|fps|[dp]pi|pt|r?em|°[cf]?|[ap]\\.?m\\.?|usd|eur|gbp|[%$€£]',
  '(?:jan|feb|mar|apr|may|june?|july?|aug|sept?|oct|nov|dec)[a-z]*',
].join('|')
/** An operand: a number, a single letter or a question mark. */
const TERM = `[(−-]?(?:${NUMBER}[%٪]?|[a-z](?!\\w)|[?؟])[²³]?\\)?[²³]?`
/** The Arabic "and" is written together with the next word. */
const WORD_START = '(?<![^\\s(«"“و])'
const NUMBER_START = `(?<![\\w.,٫٬${D}])`

/** Numbers that the bidi algorithm would reorder after a right-to-left word, whatever the text's direction. */
const NUMBERS = [
  // 12 - 5 = 7 · 100 / 4 · 2 × 20 cm
  `${NUMBER_START}${TERM}(?: ?[-−–] ?${TERM}){0,9}(?: ?[=≈+×÷*^] ?| / )${TERM}(?: ?[-−–=≈+×÷*/^] ?${TERM}){0,30}(?: ?(?:${UNIT})(?!\\w))?`,
  // 2024/05/12 14:30 · (021) 8888 1234 · +98 21 8888 1234 · 0912 3456789
  `\\d{4}/\\d\\d?/\\d\\d?,? \\d\\d?:\\d\\d(?::\\d\\d)?|\\(0[${D}]{1,4}\\)(?: ?[${D}]{2,}){1,9}`,
  `${NUMBER_START}[+0۰٠][${D}]{1,4}(?:[ -][${D}]{2,}){1,9}`,
  // 6037 9911 2233 4455 · 2024-05-12 14:30 · and a card's number that is still being written
  `${NUMBER_START}(?:[${D}]+(?:[ -][${D}]{2,}(?::[${D}]{2})*){2,99}|[${D}]{4} [${D}]{1,4}$)`,
]
/** The same in right-to-left text. */
const KEPT_TOGETHER = [
  ...NUMBERS,
  // https://example.com/ · ~/notes/ · --force · .NET · @sara
  '(?:https?://|www\\.)[^\\s«»<>"]{0,2000}[\\w/=]',
  `${WORD_START}(?:~|\\.\\.?|[a-z]:)?[/\\\\][\\w./\\\\-]{0,200}[\\w/\\\\]`,
  `${WORD_START}(?:--?|[.@#$])[a-z]\\w{0,40}(?:\\(\\))?`,
  // C++ · print() · How are you? · "Come in!"
  '(?<![\\w.])[a-z][\\w.]{0,40}(?:(?:\\+\\+?|#|\\(\\))(?![a-z])|\\?|[.!…]+(?=["”»)]))',
  // 1920x1080 · 10 x 20 cm
  `${NUMBER_START}${NUMBER}(?: ?x ?${NUMBER}){1,3}(?: ?(?:${UNIT})(?!\\w))?`,
  // 2024-05, but not the years 2020-2024
  `${NUMBER_START}[${D}]{4}-[${D}]{1,3}(?![${D}])`,
  // 42 KB · 3.5 GHz · 1.2.3-beta · 7@example.com
  `${NUMBER_START}(?:${NUMBER} ?(?:${UNIT})(?!\\w)|[${D}][\\w.]{0,40}[@/+-][a-z]\\w{0,40})`,
  // -5% · $9.99 · >= 3
  `${WORD_START}(?:[-+−±][$€£]?|[$€£#]|[<>≤≥≈~]=? ?)${NUMBER}[%٪]?`,
]
const PATTERN = new RegExp(`(${KEPT_TOGETHER.join('|')})`, 'i')
/** "سلام!" in an English text, and the numbers in "کارت 6037 9911 2233 4455". */
const PATTERN_LEFT_TO_RIGHT = new RegExp(`([\\u0620-\\u06ff]+[!.…]+(?=["”»)])|${NUMBERS.join('|')})`, 'i')
const RTL_WORD = /^(?=\p{L})[\u0590-\u08ff]/u
/** Longer runs may wrap. A wrapped number would read in the wrong order. */
const MOST_UNBROKEN = 20
/** Each piece is an element, and thousands of them in a paragraph block the page for seconds. */
const MOST_PIECES = 400

export interface TextRun {
  text: string
  /** Class of pieces with their own direction. */
  class?: string
}

/** Splits a text into runs that need their own direction. */
export function splitRuns(text: string, direction: Direction = 'rtl'): TextRun[] {
  if (direction === 'ltr' && !RIGHT_TO_LEFT.test(text)) return text ? [{ text }] : []
  const pieces = text.split(direction === 'rtl' ? PATTERN : PATTERN_LEFT_TO_RIGHT)
  if (pieces.length > MOST_PIECES) return [{ text }]
  return pieces.flatMap((piece, index) => {
    if (index % 2 === 0) return piece ? { text: piece } : []
    if (direction === 'rtl') return { text: piece, class: leftToRight(piece, pieces[index + 1]) }
    if (RTL_WORD.test(piece)) return { text: piece, class: 'rtl-run' }
    return { text: piece, class: `${leftToRight(piece)} ltr-run-isolated` }
  })
}

function leftToRight(text: string, next = '') {
  // Text after an Arabic comma is right to left again.
  const kind = /[٠-٩؟]/.test(text) ? ' ltr-run-arabic' : /^[،؛]/.test(next) ? ' ltr-run-in-list' : ''
  return `ltr-run${kind}${text.length > MOST_UNBROKEN ? ' ltr-run-long' : ''}`
}

/**
 * The same for a whole line, title or cell: if it has numbers and no letters, all of it runs left to right.
 * Numbers between Arabic commas are a list, which reads from the right.
 */
export const splitWhole = (text: string, direction?: Direction): TextRun[] =>
  /\p{Nd}/u.test(text) && !/[\p{L}،؛]/u.test(text)
    ? [{ text, class: leftToRight(text) }]
    : splitRuns(text, direction)

/**
 * Splits a line for `unicode-bidi: plaintext`. There the first letter sets the direction, which in Persian
 * texts is often Latin.
 */
export function splitLine(line: string, around: Direction): TextRun[] {
  const start = line.search(/\S/)
  if (start < 0) return [{ text: line }]
  // The line break before it belongs to the line above.
  if (start > 0) return [{ text: line.slice(0, start) }, ...splitLine(line.slice(start), around)]
  const direction = textDirection(line, around) ?? around
  const [first, ...others] = splitWhole(line, direction) as [TextRun, ...TextRun[]]
  if (firstDirection([first, ...others]) === direction) return [first, ...others]
  return [{ ...first, class: `${first.class ?? ''} starts-${direction}`.trim() }, ...others]
}

/** The marks of a run count like letters. */
function firstDirection(runs: TextRun[]): Direction | undefined {
  const begin = runs.find((run) => run.class || /\p{L}/u.test(run.text))
  if (!begin) return undefined
  const isRightToLeft = begin.class
    ? begin.class === 'rtl-run'
    : RIGHT_TO_LEFT.test(/\p{L}/u.exec(begin.text)![0])
  return isRightToLeft ? 'rtl' : 'ltr'
}
