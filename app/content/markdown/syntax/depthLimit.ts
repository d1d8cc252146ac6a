import type MarkdownIt from 'markdown-it'
import type { RuleBlock } from 'markdown-it/lib/parser_block.mjs'
import type Token from 'markdown-it/lib/token.mjs'
import { lineText, pushParagraph } from './blockLines'

const DEEPEST_LEVEL = 50
/** Leaves room for a paragraph and a few marks in it. */
const DEEPEST_CONTAINER = 44
/** The search for a link's end is repeated for each level of brackets. */
const DEEPEST_BRACKET = 8

/** Limits the nesting depth to avoid stack overflows. Deeper text is shown without formatting. */
export function depthLimit(parser: MarkdownIt) {
  // The parser has one limit for both, and drops the blocks that lie beyond it.
  const limitTo = (maxNesting: number) => () => Object.assign(parser.options, { maxNesting })
  parser.core.ruler.before('block', 'block-depth', limitTo(DEEPEST_LEVEL))
  parser.core.ruler.before('inline', 'bracket-depth', limitTo(DEEPEST_BRACKET))
  parser.block.ruler.before('table', 'too-deep', lineAsParagraph)
  parser.core.ruler.push('too-deep', ({ tokens }) => {
    for (const token of tokens) {
      if (token.children) token.children = withinDepth(token.children, DEEPEST_LEVEL - token.level)
    }
  })
}

const lineAsParagraph: RuleBlock = (state, line) => {
  if (state.level < DEEPEST_CONTAINER) return false
  state.line = line + 1
  pushParagraph(state, lineText(state, line)).map = [line, state.line]
  return true
}

function withinDepth(tokens: Token[], deepest: number): Token[] {
  let depth = 0
  return tokens.filter(({ nesting }) => {
    depth += nesting
    return nesting === 0 || depth + (nesting < 0 ? 1 : 0) <= deepest
  })
}
