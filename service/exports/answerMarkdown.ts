import Token from 'markdown-it/lib/token.mjs'
import { paragraphDirection, wordsIn } from '../../app/content/markdown/drawing/wordsIn'
import { formulaRules } from '../../app/content/markdown/syntax/formulaRules'
import {
  inlineDirection,
  linesOf,
  textStart,
  tokensWithin,
} from '../../app/content/markdown/syntax/inlineDirection'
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
    if (token.type === 'inline') {
      const lines = linesOf(token)
      const isOnOneSide = around.isOnOneSide || lines.length > 1
      token.children = lines.flatMap((line) => isolateForeignText(line, { ...around, isOnOneSide }))
    }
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
  return type === 'paragraph_open'
    ? paragraphDirection(tokens, index, whole, level > 0)
    : textDirection(words, whole, true)
}

/** Leaves in each text's `meta` its runs. */
function isolateForeignText(
  children: Token[],
  around: { direction?: Direction; isOnOneSide: boolean },
): Token[] {
  const own = around.isOnOneSide ? textDirection(wordsIn([{ children }]), around.direction) : undefined
  const direction = own ?? around.direction
  const start = textStart(children)
  const split = children.length === start + 1 ? splitWhole : splitRuns
  children.forEach((child, index) => {
    if (child.type === 'text') child.meta = split(child.content, direction)
    const ownDirection = child.nesting === 1 && inlineDirection(children, index, direction)
    if (ownDirection) child.attrSet('dir', ownDirection)
  })
  if (direction === around.direction) return children
  const open = new Token('bdi_open', 'bdi', 1)
  open.attrSet('dir', direction!)
  return [...children.slice(0, start), open, ...children.slice(start), new Token('bdi_close', 'bdi', -1)]
}
