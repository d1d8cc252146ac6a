import type MarkdownIt from 'markdown-it'
import type { RuleInline } from 'markdown-it/lib/parser_inline.mjs'

export interface BareAddress {
  text: string
  href: string
  end: number
}

const WEB_START = String.raw`(?<![a-z\d])(?:https?:\/\/(?=[\p{L}\p{N}[])|(?<![@./])www\.(?=[\w-]{1,63}\.\w))`
const MAIL = String.raw`(?<![a-z\d.+/-])[a-z\d][\w.+-]{0,63}@(?:[a-z\d-]{1,63}\.){1,8}[a-z]{2,24}(?![a-z\d]|:\w)`
/** Where an address may begin. Bare names such as `main.py` are files here, not hosts. */
export const ADDRESS_START = `${WEB_START}|${MAIL}`

/** The characters at which the parser's own text rule stops for the other rules, or an address. */
const TEXT_END = new RegExp(String.raw`[\n!#$%&*+\-:<=>@[\\\]^_\x60{}~]|${ADDRESS_START}`, 'giu')
const WEB = new RegExp(
  String.raw`${WEB_START}(?:[!#-)+-;=?-[\]-_a-~\p{L}\p{M}\p{N}\u200c・]|\*(?!\*)){1,2000}`,
  'iuy',
)
const MAIL_ADDRESS = new RegExp(MAIL, 'iuy')
/** In angle brackets a path may hold blanks. */
const BRACKETED = /<(https?:\/\/[^\s<>/]+\/[^<>\n]{0,2000})>/iy
const JOINING_LETTER = String.raw`[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Hangul}\p{sc=Arabic}]`
/** The end of a URL in text without spaces: `…/docsを参照`, `…/をご覧ください`. */
const SENTENCE_GOES_ON = new RegExp(
  String.raw`(?<=[a-z\d)]\.?)${JOINING_LETTER}|(?<=\/)\p{sc=Hiragana}|を`,
  'iu',
)
const CLOSING_BRACKETS: Record<string, string> = { ')': '(', ']': '[', '}': '{' }

/** Autolinks bare URLs, and detects their end in text without spaces. */
export function bareAddresses(parser: MarkdownIt) {
  parser.inline.ruler.before('text', 'bare-address', address)
  parser.inline.ruler.at('text', textUpToAddress)
}

export function addressAt(text: string, at: number): BareAddress | null {
  const bracketed = matchAt(BRACKETED, text, at)
  if (bracketed) return { text: bracketed[1]!, href: bracketed[1]!, end: at + bracketed[0].length }
  const web = matchAt(WEB, text, at)?.[0]
  if (web) {
    const own = withoutSentence(web)
    return { text: own, href: /^www/i.test(own) ? `http://${own}` : own, end: at + own.length }
  }
  const mail = matchAt(MAIL_ADDRESS, text, at)?.[0]
  return mail ? { text: mail, href: `mailto:${mail}`, end: at + mail.length } : null
}

const address: RuleInline = (state, silent) => {
  const isInLink = (state as typeof state & { linkLevel: number }).linkLevel > 0
  const found = isInLink ? null : addressAt(state.src, state.pos)
  if (!found || found.end > state.posMax) return false
  if (!silent) {
    const link = state.push('link_open', 'a', 1)
    link.attrs = [['href', found.href]]
    link.info = 'auto'
    state.push('text', '', 0).content = found.text
    state.push('link_close', 'a', -1)
  }
  state.pos = found.end
  return true
}

const textUpToAddress: RuleInline = (state, silent) => {
  TEXT_END.lastIndex = state.pos
  const end = Math.min(TEXT_END.exec(state.src)?.index ?? state.posMax, state.posMax)
  if (end === state.pos) return false
  if (!silent) state.pending += state.src.slice(state.pos, end)
  state.pos = end
  return true
}

function withoutSentence(candidate: string): string {
  // An encyclopedia's titles mix scripts freely.
  const goesOn = candidate.search(candidate.includes('/wiki/') ? /を/ : SENTENCE_GOES_ON)
  let end = ownBracketsEnd(goesOn < 0 ? candidate : candidate.slice(0, goesOn))
  while (/[.,;:!?'*_~([|\u200c]/.test(candidate[end - 1]!)) end--
  return candidate.slice(0, end)
}

/** A closing bracket belongs to the address only if it was opened there. */
function ownBracketsEnd(candidate: string): number {
  const opened: string[] = []
  for (const { 0: bracket, index } of candidate.matchAll(/[()[\]{}]/g)) {
    const opener = CLOSING_BRACKETS[bracket]
    if (!opener) opened.push(bracket)
    else if (opened.pop() !== opener) return index
  }
  return candidate.length
}

function matchAt(pattern: RegExp, text: string, at: number) {
  pattern.lastIndex = at
  return pattern.exec(text)
}
