import type Token from 'markdown-it/lib/token.mjs'
import { type Direction, textDirection } from '@/ui/text/textDirection'
import { plainText } from './plainText'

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
