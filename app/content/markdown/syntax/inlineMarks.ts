import type MarkdownIt from 'markdown-it'
import type { RuleInline } from 'markdown-it/lib/parser_inline.mjs'

/** Not in `10~20~30`, which is a range. */
const SUBSCRIPT = /(?<![~\d])~([a-zA-Z\d]{1,12})~(?![~\d])/y
/** Not in `x^2y^3`, where each caret begins an exponent. */
const SUPERSCRIPT = /(?<!\^)\^([a-zA-Z\d]{1,12})\^(?![a-z\d^({-])/y
/** Not in `a==b && c==d`, which is a comparison. */
const HIGHLIGHT =
  /(?<![=\p{sc=Latin}\p{N}])==(?![\s=])((?:[^=]|=(?!=)){1,1000})(?<!\s)==(?![=\p{sc=Latin}\p{N}])/uy

/** `==highlight==`, `~subscript~` and `^superscript^`, which the parser lacks. */
export function inlineMarks(parser: MarkdownIt) {
  parser.inline.ruler.after('strikethrough', 'mark', enclosed('==', 'mark', HIGHLIGHT))
  parser.inline.ruler.after('strikethrough', 'sub', enclosed('~', 'sub', SUBSCRIPT))
  parser.inline.ruler.after('strikethrough', 'sup', enclosed('^', 'sup', SUPERSCRIPT))
}

function enclosed(marker: string, tag: string, pattern: RegExp): RuleInline {
  return (state, silent) => {
    const { src, pos, posMax } = state
    if (!src.startsWith(marker, pos)) return false
    pattern.lastIndex = pos
    const next = pattern.test(src) ? pattern.lastIndex : Number.POSITIVE_INFINITY
    if (next > posMax) return false

    if (!silent) {
      state.push(`${tag}_open`, tag, 1)
      state.pos = pos + marker.length
      state.posMax = next - marker.length
      state.md.inline.tokenize(state)
      state.push(`${tag}_close`, tag, -1)
      state.posMax = posMax
    }
    state.pos = next
    return true
  }
}
