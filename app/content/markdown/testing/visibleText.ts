import type { AnswerBlock } from '../reading/parseBlocks'

/** The words a person sees, without blanks; a formula counts as one sign once it is closed. */
export function visibleText(blocks: AnswerBlock[]): string {
  return blocks
    .flatMap((block) => [block, ...block.rows])
    .flatMap(({ tokens }) => tokens)
    .flatMap((token) => token.children ?? token)
    .map(({ type, content, meta }) => (type.startsWith('math') ? '∑'.repeat(meta.isOpen ? 0 : 1) : content))
    .join('')
    .replace(/\s+/g, '')
}
