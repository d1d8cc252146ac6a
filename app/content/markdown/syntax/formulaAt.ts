export interface Formula {
  tex: string
  isDisplay: boolean
  /** The offset after its closer. */
  end: number
}

export type Opener = keyof typeof CLOSERS | `\\begin{${string}}`

const CLOSERS = { $$: '$$', $: '$', '\\[': '\\]', '\\(': '\\)' } as const
export const LONGEST_FORMULA = 5000

const OPENER = /(?<!\p{Nd})\$\$?(?!\$)|\\[[(]/uy
const TEX_SIGN = /\\[a-zA-Z]|(?<!\\)[_^]|[=+<>]/
const TWO_WORDS = /\p{L}{2}[,.:]?\s+\p{L}{3}|\p{L}{3}[,.:]?\s+\p{L}{2}/u
const LETTER_OUTSIDE_MATH = /[^\P{L}\p{sc=Latin}\p{sc=Greek}\p{sc=Common}]/u
const AMOUNT_AND_WORD = /^\p{Nd}[\p{Nd}.,٫٬]*[kKmMB]?\+?[,.;:)]?\s+(\p{L}{3}|\p{L}{2}\s+[\p{L}\p{Nd}])/u
/** A quotation mark starts a string, unless it is the prime of `f'`. */
const LOOSE_END = /(\s|.[/:(["]|[^\p{L}})']')$/u
const UNSPACED_SCRIPT = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Hangul}]/u

/** The formula that opens at `at`; `unclosed` when the text ends inside what may still become one. */
export function formulaAt(text: string, at: number): Formula | 'unclosed' | null {
  OPENER.lastIndex = at
  const opener = OPENER.exec(text)?.[0] as Opener | undefined
  if (!opener) return null
  const start = at + opener.length
  const closer = findCloser(text, start, opener)
  if (closer === 'blocked') return null
  if (closer === 'none') return mayBeFormula(text.slice(start), opener) ? 'unclosed' : null

  const tex = text.slice(start, closer)
  const end = closer + closerOf(opener).length
  if (!isFormula(tex, opener) || (opener === '$' && !mayCloseBefore(tex, text[end] ?? ''))) return null
  return { tex, isDisplay: opener === '$$' || opener === '\\[', end }
}

export const closerOf = (opener: Opener) =>
  opener in CLOSERS ? CLOSERS[opener as keyof typeof CLOSERS] : opener.replace('begin', 'end')

/** The offset of the closer. No formula reaches across a backtick or another opener of its kind. */
export function findCloser(text: string, from: number, opener: Opener): number | 'none' | 'blocked' {
  const closer = closerOf(opener)
  for (let at = from; at < text.length; at++) {
    if (text.startsWith(closer, at)) return text.startsWith('$$$', at) ? 'blocked' : at
    if (text[at] === '`' || text.startsWith(opener, at) || at - from > LONGEST_FORMULA) return 'blocked'
    if (text[at] === '\\') at++
  }
  return 'none'
}

/** Distinguishes formulas from prices, variables and citations between the same delimiters. */
export function isFormula(tex: string, opener: Opener): boolean {
  if (!tex.trim() || !mayBeFormula(tex, opener)) return false
  if (hasTexSign(tex) && opener !== '$') return true
  switch (opener) {
    case '$':
      return /^\s/.test(tex) ? isPaddedFormula(tex) : !LOOSE_END.test(tex)
    case '$$':
      // `$$ or $$` and `$$ - $$` are price ratings.
      return /[\p{L}\p{N}]/u.test(tex) && !/^ \p{Ll}{2,} $/u.test(tex)
    case '\\[':
      // `\[1\]` and `\[sic\]` are escaped brackets.
      return /^\s|\w[(*/]|\d[a-z]/i.test(tex)
    default:
      return true
  }
}

export const hasTexSign = (tex: string) => TEX_SIGN.test(tex)

export const isProse = (text: string) =>
  !hasTexSign(text) && (TWO_WORDS.test(text) || LETTER_OUTSIDE_MATH.test(text))

/** Checks an incomplete formula. */
function mayBeFormula(tex: string, opener: Opener): boolean {
  if (isProse(tex)) return false
  if (opener.startsWith('$') && /^([)},;:/"'”»،؛。、）]|\.(?!\d))/.test(tex)) return false
  return opener !== '$' || !(isPrice(tex) || (/\n./.test(tex) && !hasTexSign(tex)))
}

function isPrice(tex: string): boolean {
  if (!/^\s?\p{Nd}/u.test(tex)) return false
  // `(was $30)`
  if (/^[\p{Nd}.,]+\)/u.test(tex)) return true
  return AMOUNT_AND_WORD.test(tex) || (!hasTexSign(tex) && /\s\p{L}{2}|\s[aeouy] \d|\*\*|\p{Sc}/u.test(tex))
}

/** `$ x^2 $`, but not `5 $ and 10 $` or `5 $ + 3 $`. */
const isPaddedFormula = (tex: string) =>
  /^ [^\n+=].* $/.test(tex) &&
  !TWO_WORDS.test(tex.replace(/\\\w+(\{[^{}]*\})?/g, '')) &&
  (hasTexSign(tex) || /^ [a-zA-Z] $/.test(tex))

/**
 * A dollar sign before a letter or digit begins the next price or variable. Japanese, Chinese and Korean put no
 * blank after a formula, so there one that can't be mistaken may close.
 */
function mayCloseBefore(tex: string, next: string): boolean {
  if (UNSPACED_SCRIPT.test(next)) return /^[a-zA-Z]$|^[a-zA-Z]\(.+\)$/.test(tex) || hasTexSign(tex)
  // `$files=$(ls)`
  if (next === '(' && tex.endsWith('=')) return false
  return !/[\p{L}\p{N}{]/u.test(next) && !(next === '$' && !/[\p{L}\p{N}]/u.test(tex))
}
