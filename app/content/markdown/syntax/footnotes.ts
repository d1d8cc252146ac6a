/*
 * The block rule rewrites `[^1]: note` as the paragraph `[^1] note`, and the inline rule later
 * raises that marker as it does one within a sentence.
 */
import type MarkdownIt from 'markdown-it'
import type { RuleBlock } from 'markdown-it/lib/parser_block.mjs'
import type { RuleInline } from 'markdown-it/lib/parser_inline.mjs'
import { lineText, pushParagraph } from './blockLines'

/** Not `[^a-z]` or `[^,]`, which are regular expressions. */
const REFERENCE = /^\[\^(?!\w-\w)([\p{L}\p{N}][^\]\s]{0,39})\]/u

/** `[^1]` becomes a raised number; its note stays where it was written, with the number before it. */
export function footnotes(parser: MarkdownIt) {
  // Ahead of `reference`, which could take `[^1]: word` for a link definition; `alt` lets a note
  // interrupt a paragraph.
  parser.block.ruler.before('reference', 'footnote', definition, { alt: ['paragraph', 'reference'] })
  parser.inline.ruler.before('link', 'footnote', reference)
}

const definition: RuleBlock = (state, startLine, _endLine, silent) => {
  const match = /^(\[\^[^\]\s]+\]):\s*(.*)/.exec(lineText(state, startLine))
  if (!match) return false
  if (silent) return true
  state.line = startLine + 1
  // `groupAt` starts a block only at a token with a `map`; without it the note would join the
  // block before.
  pushParagraph(state, `${match[1]} ${match[2]}`).map = [startLine, state.line]
  return true
}

const reference: RuleInline = (state, silent) => {
  // 43 is the longest match: `[^`, 1 + 39 characters and `]`.
  const match = REFERENCE.exec(state.src.slice(state.pos, state.pos + 43))
  if (!match) return false
  if (!silent) {
    state.push('sup_open', 'sup', 1)
    state.push('text', '', 0).content = match[1]!
    state.push('sup_close', 'sup', -1)
  }
  state.pos += match[0].length
  return true
}
