import type { AnswerBlock } from '../reading/parseBlocks'

/** The visible text without spaces. Each complete formula counts as one character. */
export function visibleText(blocks: AnswerBlock[]): string {
  return blocks
    .flatMap((block) => [block, ...block.rows])
    .flatMap(({ tokens }) => tokens)
    .flatMap((token) => token.children ?? token)
    .map(({ type, content, meta }) => (type.startsWith('math') ? '∑'.repeat(meta.isOpen ? 0 : 1) : content))
    .join('')
    .replace(/\s+/g, '')
}
