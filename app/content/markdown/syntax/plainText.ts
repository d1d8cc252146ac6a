import type Token from 'markdown-it/lib/token.mjs'

/** Inline tokens as text without marks: for a picture's description or a checkbox's name. */
export function plainText(tokens: readonly Token[]): string {
  return tokens
    .map(({ type, content, children }) => {
      if (children) return plainText(children)
      return type.endsWith('break') ? ' ' : content
    })
    .join('')
}
