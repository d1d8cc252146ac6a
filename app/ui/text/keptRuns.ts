import { type Direction, RIGHT_TO_LEFT, textDirection } from './textDirection'

const D = '\\d۰-۹٠-٩'
const NUMBER = `[${D}]+(?:[.,:٫٬][${D}]+)*`
const UNIT = [
  '[pnµμmcdhkgt]?i?(?:m|g|s|l|w|v|a|j|b|n|hz|pa|wh|ah|cal|bits?|bytes?|bps|px)(?:/[a-z]{1,3})?[²³]?',
  'h|hrs?|min|in|ft|mi|oz|lbs?|mph|fps|[dp]pi|pt|r?em|°[cf]?|[ap]\\.?m\\.?|usd|eur|gbp',
  '(?:jan|feb|mar|apr|may|june?|july?|aug|sept?|oct|nov|dec)[a-z]*',
].join('|')
/** A part of a sum: a number, a single letter or the question mark of what is asked for. */
const TERM = `[(−-]?(?:${NUMBER}[%٪]?|[a-z](?!\\w)|\\?)\\)?`
/** The Arabic "and" is written together with the next word. */
const WORD_START = '(?<![^\\s(«"“و])'
const NUMBER_START = `(?<![\\w.,٫٬${D}])`

/** In a right-to-left text these would be torn apart, or lose the signs at their ends to the other side. */
const KEPT_TOGETHER = [
  // https://example.com/ · ~/notes/ · --force · .NET · @sara
  '(?:https?://|www\\.)[^\\s«»<>"]{0,2000}[\\w/=]',
  `${WORD_START}(?:~|\\.\\.?|[a-z]:)?[/\\\\][\\w./\\\\-]{0,200}[\\w/\\\\]`,
  `${WORD_START}(?:--?|[.@#$])[a-z]\\w{0,40}(?:\\(\\))?`,
  // C++ · print() · How are you? · "Come in!"
  '(?<![\\w.])[a-z][\\w.]{0,40}(?:(?:\\+\\+?|#|\\(\\))(?![a-z])|\\?|[.!…]+(?=["”»)]))',
  // 12 - 5 = 7 · 100 / 4
  `${NUMBER_START}${TERM}(?: ?[-−–] ?${TERM}){0,9}(?: ?[=≈+×÷*^] ?| / )${TERM}(?: ?[-−–=≈+×÷*/^] ?${TERM}){0,30}`,
  // 2024/05/12 14:30 · (021) 8888 1234 · +98 21 8888 1234 · 0912 3456789
  `\\d{4}/\\d\\d?/\\d\\d?,? \\d\\d?:\\d\\d(?::\\d\\d)?|\\(0[${D}]{1,4}\\)(?: ?[${D}]{2,}){1,9}`,
  `${NUMBER_START}[+0۰٠][${D}]{1,4}(?:[ -][${D}]{2,}){1,9}`,
  // 6037 9911 2233 4455 · 2024-05-12 14:30 · and a card's number that is still being written
  `${NUMBER_START}(?:[${D}]+(?:[ -][${D}]{2,}(?::[${D}]{2})*){2,99}|[${D}]{4} [${D}]{1,4}$)`,
  // 42 KB · 3.5 GHz · 1.2.3-beta · 7@example.com
  `${NUMBER_START}(?:${NUMBER} ?(?:${UNIT})(?!\\w)|[${D}][\\w.]{0,40}[@/+-][a-z]\\w{0,40})`,
  // -5% · $9.99 · >= 3
  `${WORD_START}(?:[-+−±][$€£]?|[$€£#]|[<>≤≥≈~]=? ?)${NUMBER}[%٪]?`,
]
const PATTERN = new RegExp(`(${KEPT_TOGETHER.join('|')})`, 'i')
/** "سلام!" in an English text. */
const CLOSED_QUOTE = /([\u0620-\u06ff]+[!.…]+(?=["”»)]))/
/** Longer ones may wrap: a number that is cut by the line's end reads in the wrong order. */
const MOST_UNBROKEN = 20
/** Each piece becomes an element, and thousands of them in one paragraph hold the page for seconds. */
const MOST_PIECES = 400

export interface TextRun {
  text: string
  /** For what has its own direction. */
  class?: string
}

/** Cuts a text at what has to run against its direction. */
export function splitRuns(text: string, direction: Direction = 'rtl'): TextRun[] {
  const pieces = text.split(direction === 'rtl' ? PATTERN : CLOSED_QUOTE)
  if (pieces.length > MOST_PIECES) return [{ text }]
  return pieces.flatMap((piece, index) => {
    if (index % 2 === 0) return piece ? { text: piece } : []
    if (direction === 'ltr') return { text: piece, class: 'rtl-run' }
    // What comes after an Arabic comma stands to its left again.
    const isBeforeComma = /^[،؛]/.test(pieces[index + 1]!)
    const kind = /[٠-٩]/.test(piece) ? ' ltr-run-arabic' : isBeforeComma ? ' ltr-run-in-list' : ''
    return { text: piece, class: `ltr-run${kind}${piece.length > MOST_UNBROKEN ? ' ltr-run-long' : ''}` }
  })
}

/**
 * The runs of a line in a text whose lines have their own directions (`unicode-bidi: plaintext`). Browsers go by the
 * first letter, which in Persian is often that of a Latin name.
 */
export function splitLine(line: string, around: Direction): TextRun[] {
  const direction = textDirection(line, around)
  const runs: TextRun[] = direction ? splitRuns(line, direction) : [{ text: line }]
  const letter = /\p{L}/u.exec(line)?.[0]
  if (!letter || direction === (RIGHT_TO_LEFT.test(letter) ? 'rtl' : 'ltr')) return runs
  const first = runs.findIndex(({ text }) => text.includes(letter))
  const { text, class: kind = '' } = runs[first]!
  const start = kind ? 0 : text.indexOf(letter)
  const turned = { text: text.slice(start), class: `${kind} starts-${direction}`.trim() }
  return [
    ...runs.slice(0, first),
    ...(start ? [{ text: text.slice(0, start) }] : []),
    turned,
    ...runs.slice(first + 1),
  ]
}
