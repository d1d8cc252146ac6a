import { splitRuns, type TextRun } from './splitRuns'

const LETTER = String.raw`[\p{sc=Arabic}\p{sc=Hebrew}٠-٩]`
const MARKS = String.raw`(?:\*{1,3}(?!/)|~~|__?)`
const PICTURE = String.raw`\p{Extended_Pictographic}\ufe0f?`
/** {name} · ${total.toFixed(2)} · {{ name }} · %d */
const PLACEHOLDER = String.raw`(?:\$?\{[^\s{}"'][^{}"'\n]*\}|\{\{[^{}"'\n]*\}\}|%[a-z])`
/** What stands in a sentence as a whole: `code` · [words](address) · (words) · "words" */
const GROUP = [
  PLACEHOLDER,
  String.raw`\x60[^\x60\n]+\x60`,
  String.raw`\[[^[\]"'\n]*\](?:\([^()\n]*\))?`,
  String.raw`\([^()"'\n]*\)`,
  String.raw`"[^\s"](?:[^"\n]*[^\s"])?"(?=[ .،؟])`,
].join('|')
/** Everything but the signs that separate code, columns and the boxes of drawn diagrams. */
const FREE = String.raw`(?! {2}|&&|\*/|\$\{|%[a-z])[^"'\x60<>{}=;,|[\]()\t\n\u2190-\u21ff\u2500-\u25ff]`

/** **نکته:** · «سلام» گفت · 5 ثانیه · ✅ انجام شد · {name} عزیز · [موضوع] را, but not the box of "- [x] خرید" */
const START = [
  `(?<![\\w/*])${MARKS}|«`,
  String.raw`(?<!\w ?)(?:(?=[[(]${LETTER}|[^[("])(?:${GROUP})|\d(?:[\d.,:/–-]{0,20}\d)?%?|${PICTURE})،? `,
].join('|')
/** A Latin word or number, unless code follows. */
const WORD = String.raw`[\w%][\w.%+-]*(?![\w.%+-]|[(=]|: | [=:+<>/-])`
const END = [
  String.raw`${MARKS}|[»%،؛؟]|[.!…](?!\w)|: ${PLACEHOLDER}`,
  String.raw` (?:${MARKS})?(?:${GROUP}|«[^«»\n]*»|${WORD}|${PICTURE})`,
  // At the end of a line or string, but not in `نام: "سارا"`.
  String.raw`:(?=[\\<\n]|$| ?["'](?![\p{L}\p{N}]))`,
].join('|')
const PHRASE = [
  // The only one in a line of Latin words, as in "for نام in names:".
  String.raw`(?<=\w )(?:${LETTER}|[\p{M}\u200c])+(?![^\n]*?${LETTER})`,
  `(?:${START}){0,4}${LETTER}(?:(?:${GROUP}| [<>=]=? |(?<=\\w), (?=\\w)|${FREE})*(?:${LETTER}|\\p{M}))?(?:${END})*`,
].join('|')
const PATTERN = new RegExp(`(${PHRASE})`, 'gu')

/**
 * Code runs left to right, and each Persian or Arabic phrase in it right to left as a whole. The phrases are
 * given as their runs, the code between them as text.
 */
export const splitCode = (code: string): (string | TextRun[])[] =>
  code.split(PATTERN).map((part, index) => (index % 2 ? splitRuns(part) : part))
