import { splitRuns, type TextRun } from './splitRuns'
import { RIGHT_TO_LEFT } from './textDirection'

const LETTER = String.raw`[\p{sc=Arabic}\p{sc=Hebrew}٠-٩]`
/** Latin and Greek letters, digits, and what units have: 20 m² · 25 °C */
const LATIN = String.raw`[\w\p{sc=Latin}\p{sc=Greek}\p{No}\p{M}°µ]`
/** Signs within a number, word or address. */
const JOINTS = String.raw`(?:[.:/@=+*^%#?&×–-]|,(?=\d{3}(?!\d)))*`

/**
 * Code is read in tokens, so that no amount, time or placeholder is torn. In the patterns of a phrase, each
 * token is the letter of its kind, and all other characters stand for themselves.
 */
const TOKENS = {
  // Word of a phrase: سلام · می‌شود
  W: String.raw`${LETTER}(?:${LETTER}|[\p{M}ـ\u200c\u200d])*`,
  // Number: 14:30 · 1,250,000 · $9.99 · -10% · 2+3=5
  N: String.raw`[+~±-]?[$€£¥]?\d(?:${JOINTS}\d)*[%$€+]?(?!${JOINTS}${LATIN})`,
  // Placeholder or emoji: %d%n · %1$s · $USER · ✅
  P: String.raw`(?:[:/-]?%[\d.,$-]*[\w@%])+(?!\w)|\$\w+|[\p{Extended_Pictographic}\p{RI}\p{Emoji_Modifier}\u200d\ufe0f]+`,
  // What separates code, columns and the boxes of drawn diagrams
  '|': String.raw` {2,}|&&|[-=]>|/\*|\*/|\\[nrt](?![a-z])|[\t;\u2190-\u21ff\u2500-\u25ff]`,
  // Latin word: README.md · C++ · x=5 · https://example.com/fa · \textbf
  L: String.raw`\\?${LATIN}(?:${JOINTS}${LATIN})*[+#⁺⁻]*`,
  // Mark: **words** · ~~words~~
  M: String.raw`\*+|~~|_+`,
  // ${name} · \(name)
  '{': String.raw`[$#]\{`,
  '(': String.raw`[$\\]\(`,
}
const KINDS = Object.keys(TOKENS)
const TOKEN = new RegExp(`(${Object.values(TOKENS).join(')|(')})|[^]`, 'gu')

/** {name} · {{ name }} · (words) */
const BRACES = String.raw`\{(?:[^ {}"'][^{}"'\n]*|\{[^{}"'\n]*\})\}|\([^()"'\n]*\)`
/** What a phrase contains as a whole: also [words], `code` and "words" */
const GROUP = [
  BRACES,
  String.raw`\[[^[\]"'\n]*\]`,
  '`[^`\n]+`',
  String.raw`"[^ "](?:[^"\n]*[^ "])?"(?=[ .،؟])`,
].join('|')
/** What stands before these signs belongs to the code, as in "y = 1" and "print(x)", or to a path. */
const NO_CODE = `(?![({=]|:L|'? [=+*/×÷<>−-])`

/** The only one in a line of Latin words: for نام in names: */
const LONE_WORD = String.raw`(?<=L )W(?![^\n]*?W)`
/**
 * 5 ثانیه · {name} عزیز · [موضوع] را · **نکته:** · «سلام» گفت, but not the box of "- [x] خرید".
 * Limited, since thousands of them in a line would take seconds.
 */
const BEFORE = `(?:(?<![LN] ?)(?:(?![[(][^W])(?:[NP]|${GROUP}){1,2}،? ){1,4})?[M«]{0,2}`
/** سن > 18 و · Python, Java و · 1) نصب, and all but the signs of code */
const BETWEEN = String.raw`${GROUP}| [<>=]+ |(?<=[LN]), (?=[LN])|(?<= N)\) |[^|"'\x60<>{}=,[\]()\n]`
const AFTER = [
  '[MP»،؛؟]|[.!…](?![LNW])',
  // نام: {name}
  `: (?:P|${BRACES})${NO_CODE}`,
  // نسخهٔ 16 · سرور **API** · تابع f(x)
  ` [M«]?(?:[NP]|L?(?:${GROUP}){1,2}|L)${NO_CODE}`,
  // At the end of a line or string, but not in `نام: "سارا"`.
  String.raw`:(?=[<|\n]|$| ?["'](?![LNW]))`,
].join('|')
const PHRASE = new RegExp(`${LONE_WORD}|${BEFORE}W(?:(?:${BETWEEN})*W)?(?:${AFTER})*`, 'gu')

/**
 * Code runs left to right, and each Persian or Arabic phrase in it right to left as a whole. The phrases are
 * given as their runs, the code between them as text.
 */
export function splitCode(code: string): (string | TextRun[])[] {
  if (!RIGHT_TO_LEFT.test(code)) return [code]
  const tokens: string[] = []
  let kinds = ''
  for (const [token, ...groups] of code.matchAll(TOKEN)) {
    tokens.push(token)
    // Half a surrogate pair, since each token takes one place.
    kinds += KINDS[groups.findIndex(Boolean)] ?? token[0]
  }
  const parts: (string | TextRun[])[] = []
  let end = 0
  for (const { index, 0: phrase } of kinds.matchAll(PHRASE)) {
    parts.push(tokens.slice(end, index).join(''))
    end = index + phrase.length
    parts.push(splitRuns(tokens.slice(index, end).join('')))
  }
  return [...parts, tokens.slice(end).join('')]
}
