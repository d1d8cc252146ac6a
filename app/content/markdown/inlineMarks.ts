import type MarkdownIt from 'markdown-it'
import type { RuleInline } from 'markdown-it/lib/parser_inline.mjs'

const WORD = /[\p{L}\p{N}]/u

/** `==highlight==`, `~subscript~` and `^superscript^`, which the parser lacks. */
export function inlineMarks(parser: MarkdownIt) {
  parser.inline.ruler.after('strikethrough', 'mark', enclosed('==', 'mark', isApart))
  parser.inline.ruler.after('strikethrough', 'sub', enclosed('~', 'sub', isOneWord))
  parser.inline.ruler.after('strikethrough', 'sup', enclosed('^', 'sup', isOneWord))
}

type Accepts = (text: string, before: string, after: string) => boolean

const isOneWord: Accepts = (text) => !/\s/.test(text)
// `a==b && c==d` is a comparison.
const isApart: Accepts = (text, before, after) =>
  text === text.trim() && !WORD.test(before) && !WORD.test(after)

function enclosed(marker: string, tag: string, accepts: Accepts): RuleInline {
  return (state, silent) => {
    const { src, pos, posMax } = state
    const start = pos + marker.length
    const end = src.indexOf(marker, start)
    const next = end + marker.length
    if (!src.startsWith(marker, pos) || end <= start || next > posMax) return false
    if ([src[pos - 1], src[start], src[next]].includes(marker[0])) return false
    if (!accepts(src.slice(start, end), src[pos - 1] ?? '', src[next] ?? '')) return false

    if (!silent) {
      state.push(`${tag}_open`, tag, 1)
      state.pos = start
      state.posMax = end
      state.md.inline.tokenize(state)
      state.push(`${tag}_close`, tag, -1)
      state.posMax = posMax
    }
    state.pos = next
    return true
  }
}
