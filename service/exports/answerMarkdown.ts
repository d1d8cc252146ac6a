import Token from 'markdown-it/lib/token.mjs'
import { wordsIn } from '../../app/content/markdown/drawing/wordsIn'
import { formulaRules } from '../../app/content/markdown/syntax/formulaRules'
import { inlineDirection, tokensWithin } from '../../app/content/markdown/syntax/inlineDirection'
import { lineBreakTags } from '../../app/content/markdown/syntax/lineBreakTags'
import { createParser } from '../../app/content/markdown/syntax/parser'
import { splitRuns, splitWhole } from '../../app/ui/text/splitRuns'
import { type Direction, directionOfRows, textDirection } from '../../app/ui/text/textDirection'
import type { Typeset } from './formulas'

/** Reads an answer as the screen does. */
export const answerParser = createParser({ html: false }).use(lineBreakTags).use(formulaRules)

/** What has a direction of its own outside lists and tables. */
const DIRECTED = new Set(['paragraph_open', 'heading_open', 'blockquote_open'])
const WITH_ROWS = new Set(['bullet_list_open', 'ordered_list_open', 'table_open'])

/**
 * An answer's blocks with the direction of each in `dir`, its formulas as drawings, and the direction of the whole.
 * `around` is that of the conversation.
 */
export async function parseAnswer(text: string, typeset: Typeset, around?: Direction) {
  const tokens = answerParser.parse(text, {})
  const direction = textDirection(wordsIn(tokens), around) ?? around
  setDirections(tokens, direction)
  for (const token of tokens.flatMap((token) => [token, ...(token.children ?? [])])) {
    if (token.tag === 'math') token.meta.formula = await typeset(token.content, token.meta.isDisplay)
  }
  return { tokens, direction }
}

/** Lists and tables have all their texts on one side, each in its own direction, as on the screen. */
function setDirections(tokens: Token[], whole?: Direction) {
  const opened = [{ direction: whole, isOnOneSide: false }]
  tokens.forEach((token, index) => {
    const around = opened.at(-1)!
    if (token.nesting === -1) opened.pop()
    if (token.type === 'inline') isolateForeignText(token, around)
    if (token.nesting !== 1) return
    const own = around.isOnOneSide ? undefined : directionOf(tokens, index, whole)
    if (own) token.attrSet('dir', own)
    const isOnOneSide = around.isOnOneSide || WITH_ROWS.has(token.type)
    opened.push({ direction: own ?? around.direction, isOnOneSide })
  })
}

function directionOf(tokens: readonly Token[], index: number, whole?: Direction) {
  const { type, hidden, level } = tokens[index]!
  const words = wordsIn(tokensWithin(tokens, index))
  if (WITH_ROWS.has(type)) return directionOfRows(words, whole)
  if (!DIRECTED.has(type) || hidden) return undefined
  return textDirection(words, whole, type !== 'paragraph_open' || level > 0)
}

/** Leaves in each text's `meta` its runs. */
function isolateForeignText(token: Token, around: { direction?: Direction; isOnOneSide: boolean }) {
  const children = token.children ?? []
  const own = around.isOnOneSide ? textDirection(wordsIn([token]), around.direction) : undefined
  const direction = own ?? around.direction
  const split = children.length === 1 ? splitWhole : splitRuns
  children.forEach((child, index) => {
    if (child.type === 'text') child.meta = split(child.content, direction)
    const ownDirection = child.nesting === 1 && inlineDirection(children, index, direction)
    if (ownDirection) child.attrSet('dir', ownDirection)
  })
  if (direction === around.direction) return
  const open = new Token('bdi_open', 'bdi', 1)
  open.attrSet('dir', direction!)
  children.splice(children[0]?.type === 'task' ? 1 : 0, 0, open)
  children.push(new Token('bdi_close', 'bdi', -1))
}
