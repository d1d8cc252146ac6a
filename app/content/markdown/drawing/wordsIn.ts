import type Token from 'markdown-it/lib/token.mjs'
import type { AnswerBlock } from '../reading/parseBlocks'

/** Characters needed to detect the direction. */
const ENOUGH = 400

/** The first words of some tokens; code and formulas say nothing about a text's direction. */
export function wordsIn(tokens: Iterable<Token>): string {
  let words = ''
  for (const { children } of tokens) {
    for (const { type, content } of children ?? []) {
      if (type === 'text') words += `${content} `
      if (words.length >= ENOUGH) return words
    }
  }
  return words
}

export const openingWords = (blocks: readonly AnswerBlock[]) => wordsIn(tokensOf(blocks))

function* tokensOf(blocks: readonly AnswerBlock[]) {
  for (const { tokens, rows } of blocks) {
    yield* tokens
    for (const row of rows) yield* row.tokens
  }
}
