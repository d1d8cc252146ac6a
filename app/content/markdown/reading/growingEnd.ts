import type MarkdownIt from 'markdown-it'
import type StateCore from 'markdown-it/lib/rules_core/state_core.mjs'
import type Token from 'markdown-it/lib/token.mjs'
import { closeInlineMarks } from './closeInlineMarks'

/**
 * With `isGrowing` in the environment, the last block is read as what it is about to become, so that nothing on
 * screen has to change back: open marks are closed, and code without its closing fence is marked as open.
 */
export function growingEnd(parser: MarkdownIt) {
  parser.core.ruler.before('inline', 'growing-end', (state) => {
    if (!state.env.isGrowing) return
    const index = state.tokens.findLastIndex(({ type, content }) => content || type === 'fence')
    const last = state.tokens[index]
    if (last?.type === 'fence' && isOpenFence(last, state.src)) last.meta = { isOpen: true }
    if (last?.type === 'inline') completeInline(state, index)
  })
}

function isOpenFence({ map, content }: Token, source: string): boolean {
  const [first, end] = map!
  return end >= countLines(source) && countLines(content) === end - first - 1
}

const countLines = (text: string) => text.split('\n').length - (!text || text.endsWith('\n') ? 1 : 0)

function completeInline({ src, tokens }: StateCore, index: number) {
  const inline = tokens[index]!
  const written = src.trimEnd()
  const blanks = src.slice(written.length)
  // A paragraph goes on in the next line; a heading or a cell doesn't.
  const hasEnded = (tokens[index - 1]!.type === 'paragraph_open' ? /\n.*\n/ : /\n/).test(blanks)
  // A cell's content has lost the backslashes before its pipes, and a footnote's the colon after its number.
  const lastWords = inline.content.split(/\n|\||^\[\^[^\]\s]+\] (?=\S)/).at(-1)!
  if (hasEnded || !written.endsWith(lastWords.trim())) return
  inline.content = closeInlineMarks(inline.content + blanks).trimEnd()
}
