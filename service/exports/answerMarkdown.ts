import type Token from 'markdown-it/lib/token.mjs'
import { wordsIn } from '../../app/content/markdown/drawing/wordsIn'
import { formulaRules } from '../../app/content/markdown/syntax/formulaRules'
import { lineBreakTags } from '../../app/content/markdown/syntax/lineBreakTags'
import { createParser } from '../../app/content/markdown/syntax/parser'
import { type Direction, textDirection } from '../../app/ui/text/textDirection'
import { breathe } from './breathe'
import { typesetFormula } from './formulas'

/** Reads an answer as the screen does. */
export const answerParser = createParser({ html: false }).use(lineBreakTags).use(formulaRules)

const DIRECTED = new Set([
  'paragraph_open',
  'heading_open',
  'list_item_open',
  'blockquote_open',
  'table_open',
])

/** By the letters that Arabic lacks. */
export const isPersian = (text: string) => /[پچژگکی]/.test(text)

/** An answer's blocks with the direction of each in `dir`, its formulas as drawings, and the direction of the whole. */
export async function parseAnswer(text: string): Promise<{ tokens: Token[]; direction?: Direction }> {
  const tokens = answerParser.parse(text, {})
  const direction = textDirection(wordsIn(tokens))
  tokens.forEach((token, index) => {
    if (!DIRECTED.has(token.type) || token.hidden) return
    const isPart = token.type !== 'paragraph_open' || token.level > 0
    const own = textDirection(wordsIn(tokensWithin(tokens, index)), direction, isPart)
    if (own) token.attrSet('dir', own)
  })
  for (const token of tokens.flatMap((token) => [token, ...(token.children ?? [])])) {
    if (token.tag !== 'math') continue
    token.meta.formula = await typesetFormula(token.content, token.meta.isDisplay)
    await breathe()
  }
  return { tokens, direction }
}

function* tokensWithin(tokens: readonly Token[], open: number) {
  for (let at = open + 1; tokens[at]!.level > tokens[open]!.level; at++) yield tokens[at]!
}
