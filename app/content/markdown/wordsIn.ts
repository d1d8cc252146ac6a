import type Token from 'markdown-it/lib/token.mjs'
import type { AnswerBlock } from './answerReader'

/** The words of a run of tokens; code and formulas say nothing about a text's direction. */
export function wordsIn(tokens: readonly Token[]): string {
  return tokens
    .flatMap(({ children }) => children ?? [])
    .filter(({ type }) => type === 'text')
    .map(({ content }) => content)
    .join(' ')
}

/** Enough of an answer's beginning to tell its direction. */
export function openingWords(blocks: readonly AnswerBlock[]): string {
  let words = ''
  for (const { tokens } of blocks) {
    if (words.length >= 400) break
    words += `${wordsIn(tokens)} `
  }
  return words
}
