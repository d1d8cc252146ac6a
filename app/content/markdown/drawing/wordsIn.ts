import type Token from 'markdown-it/lib/token.mjs'
import { type Direction, directionOfRows, textDirection } from '@/ui/text/textDirection'
import type { AnswerBlock } from '../reading/parseBlocks'
import { linesOf, tokensWithin } from '../syntax/inlineDirection'

/** Characters needed to detect the direction. */
const ENOUGH = 400

/** The first words of some tokens; code and formulas say nothing about a text's direction. */
export function wordsIn(tokens: Iterable<Pick<Token, 'children'>>): string {
  let words = ''
  for (const { children } of tokens) {
    for (const { type, content } of children ?? []) {
      // No blank at the end: the last word may still be growing.
      if (type === 'text') words += `${words && ' '}${content}`
      if (words.length >= ENOUGH) return words
    }
  }
  return words
}

/** The lines of a paragraph are all on one side, like the items of a list. */
export function paragraphDirection(
  tokens: readonly Token[],
  open: number,
  around?: Direction,
  waits = false,
) {
  const detect = linesOf(tokens[open + 1]!).length > 1 ? directionOfRows : textDirection
  return detect(wordsIn(tokensWithin(tokens, open)), around, waits)
}

export const openingWords = (blocks: readonly AnswerBlock[]) => wordsIn(tokensOf(blocks))

function* tokensOf(blocks: readonly AnswerBlock[]) {
  for (const { tokens, rows } of blocks) {
    yield* tokens
    for (const row of rows) yield* row.tokens
  }
}
