import type MarkdownIt from 'markdown-it'
import { runAt } from './codeSpan'

type Side = 'space' | 'sign' | 'letter'

/** Includes the zero-width non-joiner, which separates words, and invisible bidi marks. */
const SIGN = /[\p{P}\p{S}\u200c\u200e\u200f]/u
/** Scripts without a space between words and adjacent brackets or quotation marks. */
const JOINING_SCRIPT =
  /[\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{scx=Hangul}\p{scx=Arabic}\uff00-\uffef]/u

/** Lets `これは**「重要」**です` and `و**«الكتاب»**` be bold, which CommonMark doesn't. */
export function emphasisInAllScripts(parser: MarkdownIt) {
  parser.inline.State = class extends parser.inline.State {
    override scanDelims(start: number, canSplitWord: boolean) {
      const { length } = runAt(this.src, start)
      const { canOpen, canClose } = emphasisSides(this.src, start, length, canSplitWord)
      return { can_open: canOpen, can_close: canClose, length }
    }
  }
}

/** CommonMark's flanking rule for a run of marks, with a neighbour of a joining script as a boundary. */
export function emphasisSides(text: string, at: number, length: number, canSplitWord: boolean) {
  const previous = [...text.slice(Math.max(at - 2, 0), at)].at(-1) ?? ' '
  const next = [...text.slice(at + length, at + length + 2)][0] ?? ' '
  let before = sideOf(previous)
  let after = sideOf(next)
  if (JOINING_SCRIPT.test(previous + next)) {
    if (before === 'letter' && after === 'sign') before = 'sign'
    if (after === 'letter' && before === 'sign') after = 'sign'
  }
  const leansRight = after !== 'space' && (after === 'letter' || before !== 'letter')
  const leansLeft = before !== 'space' && (before === 'letter' || after !== 'letter')
  return {
    canOpen: leansRight && (canSplitWord || !leansLeft || before === 'sign'),
    canClose: leansLeft && (canSplitWord || !leansRight || after === 'sign'),
  }
}

function sideOf(char: string): Side {
  if (/\s/.test(char)) return 'space'
  return SIGN.test(char) ? 'sign' : 'letter'
}
