import type { AnswerBlock } from '../reading/parseBlocks'

const isHeading = ({ tokens }: AnswerBlock) => tokens[0]?.type === 'heading_open'
const isFramed = ({ tokens }: AnswerBlock) =>
  ['fence', 'code_block', 'table_open'].includes(tokens[0]?.type ?? '')

/** In pixels: a heading stays close to what it names, and framed blocks keep their distance. */
export function gapBetween(above: AnswerBlock | undefined, block: AnswerBlock): number {
  if (!above) return 0
  if (isHeading(above)) return isFramed(block) ? 10 : 6
  if (isHeading(block)) return 22
  return isFramed(above) || isFramed(block) ? 16 : 12
}
