import type Token from 'markdown-it/lib/token.mjs'
import { type Direction, textDirection } from '@/ui/text/textDirection'
import { plainText } from './plainText'

/** The lines of a text, each with the break before it. */
export function linesOf({ children }: Token): Token[][] {
  const tokens = children ?? []
  const breaks = tokens.flatMap(({ type, level }, at) => (type.endsWith('break') && level === 0 ? at : []))
  return [0, ...breaks].map((start, line) => tokens.slice(start, breaks[line]))
}

/** Where the text of a line begins, after its break or box. */
export const textStart = ([first]: readonly Token[]) => (/break$|^task$/.test(first?.type ?? '') ? 1 : 0)

/** The direction of a link or an emphasised phrase, where it must not follow the text around it. */
export function inlineDirection(tokens: readonly Token[], open: number, around?: Direction) {
  const { type, info } = tokens[open]!
  if (type === 'link_open') return info === 'auto' ? 'ltr' : undefined
  // Keeps the last mark on its side, as in "**Good morning!** یعنی صبح بخیر".
  const text = plainText([...tokensWithin(tokens, open)])
  const direction = /\p{L}[.!…]+$/u.test(text) ? textDirection(text) : undefined
  return around && direction !== around ? direction : undefined
}

export function* tokensWithin(tokens: readonly Token[], open: number) {
  for (let at = open + 1; at < tokens.length && tokens[at]!.level > tokens[open]!.level; at++)
    yield tokens[at]!
}
