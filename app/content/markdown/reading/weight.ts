import type Token from 'markdown-it/lib/token.mjs'
import type { AnswerBlock } from './parseBlocks'

/** Larger pieces are shown as source, since rendering them would block the page. */
export const HEAVIEST_PIECE = 16_000

/** Beyond its elements: a long table or list is laid out again with each new row. */
const ROW = 16
const FORMULA = 60
const CODE_BLOCK = 200
const CODE_LINE = 2

/** Estimates the number of elements. */
export function weightOf(tokens: readonly Token[]): number {
  let weight = 0
  for (const { type, nesting, content, children } of tokens) {
    if (type === 'inline') weight += weightOf(children ?? [])
    else if (type.startsWith('math')) weight += FORMULA
    else if (type === 'fence' || type === 'code_block')
      weight += CODE_BLOCK + content.split('\n').length * CODE_LINE
    else if (nesting >= 0) weight++
  }
  return weight
}

interface Beginning {
  blocks: AnswerBlock[]
  weight: number
  /** The key of the first piece that is left out. */
  restKey?: number
}

/** The beginning of an answer, up to and including the piece that exceeds the weight. */
export function upToWeight(all: readonly AnswerBlock[], limit: number): Beginning {
  const blocks: AnswerBlock[] = []
  let weight = 0
  for (const block of all) {
    if (weight >= limit) return { blocks, weight, restKey: block.key }
    weight += block.weight
    for (const [index, row] of block.rows.entries()) {
      if (index > 0 && weight >= limit) {
        return {
          blocks: [...blocks, { ...block, rows: block.rows.slice(0, index) }],
          weight,
          restKey: row.key,
        }
      }
      weight += ROW + row.weight
    }
    blocks.push(block)
  }
  return { blocks, weight }
}
