import { type Direction, RIGHT_TO_LEFT, textDirection } from './textDirection'

const D = '\\d۰-۹٠-٩'
const NUMBER = `[${D}]+(?:[.,:٫٬][${D}]+)*`
const UNIT = [
  '[pnµmcdhkgt]?i?(?:m|g|s|l|w|v|a|f|j|b|n|hz|pa|wh|ah|cal|mol|ω|bar|bits?|bytes?|bps|px)(?:/[a-z]{1,3})?[²³]?',
  'h|hrs?|min|in|ft|mi|mmhg|iu|cups?|tb?sp|oz|lbs?|mph|fps|bpm|[dp]pi|pt|r?em|°[cf]?|[ap]\\.?m\\.?|usd|eur|gbp|[%$€£]',
  '(?:jan|feb|mar|apr|may|june?|july?|aug|sept?|oct|nov|dec)[a-z]*',
].join('|')
const NUMBER_START = `(?<![\\w.,:/٫٬${D}-])`
/** Persian and Arabic letters and punctuation, without digits. */
const RTL = '\\u0590-\\u065f\\u066d-\\u06ef\\u06fa-\\u08ff\\u200c\\ufb1d-\\ufdff\\ufe70-\\ufefc'
/** The Arabic "and" is written together with the next word. A word that ends in it, as in "منو.png", begins none. */
const WORD_START = `(?<![^\\s(«"“و]|[${RTL}]و)`

const SIGN = '=≠≈<>≤≥+×÷*^→⇒⇌±'
/** What numbers, variables and words consist of. Without the signs, or some texts would take seconds. */
const LETTER = `[^\\s${RTL}${SIGN}.,:;/·!?'"“”«»…|&()[\\]{}−–-]`
const INNER_BRACKETS = `[([{][^${RTL}()[\\]{}\\n]{1,80}[)\\]}]`
const BRACKETS = `[([{](?:[^${RTL}()[\\]{}\\n]|${INNER_BRACKETS}){1,80}[)\\]}]|\\|[^|${RTL}\\n]{1,40}\\|`
/** 5! + 1 · (n - 1)!, but not the mark after "(React, Vue)!" */
const FACTORIAL = `!(?= ?(?:[/${SIGN}]|[-−] ))|(?<=[${SIGN}−-] ?[\\w${D}]{1,9}\\))!`
/** -3 · 3/4 · √16 · 2x² · f(x) · |x - 2| · 5 km/h */
const OPERAND = [
  `(?:(?:[-−+±]|[√∫∑] )?(?:${LETTER}|[.,:/·'](?=${LETTER}|[([])|${FACTORIAL}|\\.{3}|…|${BRACKETS})+`,
  `(?:(?<=[\\w${D}²³)]) (?=[a-zα-ωµ])${LETTER}+(?:/${LETTER}+)?){0,2}|(?<![${RTL}])[?؟])`,
].join('')
const OPERATOR = `(?: ?(?:[!+*/-]?[${SIGN}]{1,3}|->|&&|\\|\\|) ?| [/%] )`
const DASH = ' ?[-−–] ?'
/** In "۲۰٪ از ۵۰ = ۱۰" the left side has words. */
const RESULT_OF_WORDS = `(?<=[${RTL}] (?:[${SIGN}] )?)${NUMBER}[%٪]? ?= ?(?:$|${NUMBER}[%٪]?(?! ?[${SIGN}−–-]|[\\w/${D}]))`
const FORMULA = [
  `(?<=^|[\\s([{«"“${RTL}]|[${RTL}][:=])(?![,:/·']|${RESULT_OF_WORDS})(?:`,
  // A dash alone joins the ends of a range. An operator at the end belongs to a formula that is still being written.
  `${OPERAND}(?:${DASH}${OPERAND}){0,9}${OPERATOR}(?:$|${OPERAND}(?:(?:${OPERATOR}|${DASH})(?:$|${OPERAND})){0,40};?)`,
  // (2, 3) · 3(x + 2) · 5 - (-3)
  `|(?=(?:${LETTER}+${DASH})?${LETTER}*[([{](?:[-−]|[^${RTL}\\n]{0,80}?[,${SIGN}]))${OPERAND}(?:${DASH}${OPERAND}){0,9})`,
].join('')

/** Numbers that the bidi algorithm would reorder after a right-to-left word, whatever the text's direction. */
const NUMBERS = [
  FORMULA,
  // 2024/05/12 14:30 · (021) 8888 1234 · +98 21 8888 1234 · 0912 3456789
  `\\d{4}/\\d\\d?/\\d\\d?,? \\d\\d?:\\d\\d(?::\\d\\d)?|\\(0[${D}]{1,4}\\)(?: ?[${D}]{2,}){1,9}`,
  `${NUMBER_START}[+0۰٠][${D}]{1,4}(?:[ -][${D}]{2,}){1,9}`,
  // 6037 9911 2233 4455 · 2024-05-12 14:30 · and a card's number that is still being written
  `${NUMBER_START}(?:[${D}]+(?:[ -][${D}]{2,}(?::[${D}]{2})*){2,99}|[${D}]{4} [${D}]{1,4}$)`,
]
/** The same in right-to-left text. */
const KEPT_TOGETHER = [
  // ${name} · \(name) · \frac{a}{b} · %d%n · %1$s
  `[$#\\\\][a-z]{0,20}(?:${BRACKETS}){1,3}`,
  '(?:%[\\d.,$-]{0,9}[a-z@])+(?!\\w)',
  // List<String> · </div>
  `(?<!\\w)(?:[a-z]\\w{0,40}<(?! )|</?[a-z])[^>${RTL}\\n]{0,60}>+(?!\\w)`,
  ...NUMBERS,
  // "The answer is 42."
  `"(?=[^"]*[a-z])[^"${RTL}\\n]{1,200}"`,
  // #DIV/0! · [Ar] 3d⁶ 4s²
  '#(?:div/0|name|null|num|ref|value)[!?]|\\[[a-z]{2}\\](?: \\d[spdf][⁰¹²³⁴-⁹]+)+',
  // https://example.com/ · /həˈloʊ/ · ~/notes/ · --force · .NET · @sara
  '(?:https?://|www\\.)[^\\s«»<>"]{0,2000}[\\w/=]',
  `${WORD_START}/[^\\s/${RTL}][^/\\n${RTL}]{0,40}/(?!\\w)`,
  `${WORD_START}(?:~|\\.\\.?|[a-z]:)?[/\\\\][\\w./\\\\-]{0,200}[\\w/\\\\]`,
  `${WORD_START}(?:--?|[.@#$=])[a-z]\\w{0,40}(?:\\(\\))?`,
  // C++ · Na⁺ · print() · How are you? · "Come in!" · Good morning! — …
  '(?<![\\w.])[a-z][\\w.₀-₉²³⁴-⁹]{0,40}(?:(?:\\+\\+?|[⁺⁻]|#|\\(\\))(?![a-z])|\\?|[.!…]+(?=["”»)]| [—–=-] ))',
  // U.S. · e.g.
  '(?<![\\w.])(?:[a-z]\\.){2,9}(?!\\w)',
  // 1920x1080 · 10 x 20 cm
  `${NUMBER_START}${NUMBER}(?: ?x ?${NUMBER}){1,3}(?: ?(?:${UNIT})(?!\\w))?`,
  // 2024-05, but not the years 2020-2024
  `${NUMBER_START}[${D}]{4}-[${D}]{1,3}(?![${D}])`,
  // iOS 17+
  `${NUMBER_START}\\d[\\d.]*\\+(?![\\w(])`,
  // 42 KB · 20-25 °C · 1.2.3-beta · 3.x · 7@example.com
  `${NUMBER_START}(?:(?:${NUMBER}[-–/])?${NUMBER} ?(?:${UNIT})(?!\\w)|[${D}][\\w.]{0,40}[@/+.-][a-z]\\w{0,40})`,
  // -5% · $9.99 · √2 · ~5
  `${WORD_START}(?:[-+−±][$€£]?|[$€£#]|(?:${NUMBER})?[√∛]|[≈~] ?)${NUMBER}[%٪]?`,
  // The quotes of "در Excel «Sheet1» را". Bold words are texts of their own.
  `(?<=(?:^|[a-z\\d])[^${RTL}\\n]{0,3})[«»](?=[^${RTL}\\n]{0,3}(?:$|[a-z\\d]))`,
  // The comma of "x، y" and an arrow that isn't in a formula.
  `(?<![${RTL}])[،؛](?! ?[${RTL}])`,
  // The colon of "مالیات (9%): 112,500 ریال"
  `:(?<=[${RTL}] \\(?${NUMBER}%\\)?:)(?= ?\\d)`,
  ' ?[→⇒] ?',
]
const ARROW = /^ ?[→⇒] ?$/
const PATTERN = new RegExp(`(${KEPT_TOGETHER.join('|')})`, 'i')
/** "سلام!" in an English text, and the numbers in "کارت 6037 9911 2233 4455". */
const PATTERN_LEFT_TO_RIGHT = new RegExp(
  `((?<![\\u0620-\\u06ff])[\\u0620-\\u06ff]+[!.…]+(?=["”»)])|${NUMBERS.join('|')})`,
  'i',
)
/** The number of an item, or a range, that begins a Persian text. Elsewhere the word before it sets its order. */
const FIRST_NUMBER = new RegExp(
  `^\\s*(?:\\(?(?![0۰٠])[${D}]{1,3}(?:\\)|[-–.])(?= )|${NUMBER} ?[-–] ?${NUMBER}(?= [${RTL}]))`,
)
const RTL_PIECE = /^(?:[:«»]|(?=[\p{L}،؛])[\u0590-\u08ff])/u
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
  const first = (direction === 'rtl' && FIRST_NUMBER.exec(text)?.[0]) || ''
  const pattern = direction === 'rtl' ? PATTERN : PATTERN_LEFT_TO_RIGHT
  const pieces = text.slice(first.length).split(pattern, MOST_PIECES + 1)
  if (pieces.length > MOST_PIECES) return [{ text }]
  const runs = pieces.flatMap((piece, index) => {
    if (index % 2 === 0) return piece ? { text: piece } : []
    if (direction === 'rtl' && ARROW.test(piece)) {
      return Array.from(piece, (sign) => ({ text: sign, class: sign === ' ' ? 'rtl-run' : 'rtl-arrow' }))
    }
    if (RTL_PIECE.test(piece)) return { text: piece, class: 'rtl-run' }
    return { text: piece, class: `${leftToRight(piece)}${direction === 'ltr' ? ' ltr-run-isolated' : ''}` }
  })
  return first ? [{ text: first, class: 'rtl-run' }, ...runs] : runs
}

const leftToRight = (text: string) =>
  `ltr-run${/[٠-٩٫٬؟]/.test(text) ? ' ltr-run-arabic' : ''}${text.length > MOST_UNBROKEN ? ' ltr-run-long' : ''}`

/**
 * The same for a whole line, title or cell: if it has numbers and no letters, all of it runs left to right.
 * Numbers between Arabic commas are a list, which reads from the right.
 */
export function splitWhole(text: string, direction: Direction = 'rtl'): TextRun[] {
  const isNumeric = /\p{Nd}/u.test(text) && !/[\p{L}،؛]/u.test(text)
  const hasItemNumber = direction === 'rtl' && FIRST_NUMBER.test(text)
  return isNumeric && !hasItemNumber ? [{ text, class: leftToRight(text) }] : splitRuns(text, direction)
}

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
