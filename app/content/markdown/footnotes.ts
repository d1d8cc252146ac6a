import type MarkdownIt from 'markdown-it'
import type { RuleBlock } from 'markdown-it/lib/parser_block.mjs'
import type { RuleInline } from 'markdown-it/lib/parser_inline.mjs'

/** `[^1]` becomes a raised number; its note stays where it was written, with the number before it. */
export function footnotes(parser: MarkdownIt) {
  parser.block.ruler.before('reference', 'footnote', definition, { alt: ['paragraph', 'reference'] })
  parser.inline.ruler.before('link', 'footnote', reference)
}

const definition: RuleBlock = (state, startLine, _endLine, silent) => {
  const line = state.src.slice(state.bMarks[startLine]! + state.tShift[startLine]!, state.eMarks[startLine])
  const match = /^(\[\^[^\]\s]+\]):\s*(.*)/.exec(line)
  if (!match) return false
  if (silent) return true
  state.line = startLine + 1
  state.push('paragraph_open', 'p', 1).map = [startLine, state.line]
  const note = state.push('inline', '', 0)
  note.content = `${match[1]} ${match[2]}`
  note.map = [startLine, state.line]
  note.children = []
  state.push('paragraph_close', 'p', -1)
  return true
}

const reference: RuleInline = (state, silent) => {
  const match = /^\[\^([^\]\s]{1,40})\]/.exec(state.src.slice(state.pos, state.pos + 43))
  if (!match) return false
  if (!silent) {
    state.push('sup_open', 'sup', 1)
    state.push('text', '', 0).content = match[1]!
    state.push('sup_close', 'sup', -1)
  }
  state.pos += match[0].length
  return true
}
