/*
 * Turns the inline tokens of a paragraph, heading or cell into a flat list of pieces, each with
 * its full style, ready to be broken into lines. A stack follows the nesting: an opening token
 * adds a style made from the one around it, its closing token removes it, and any other token
 * becomes one piece in the style on top. Direction is carried by invisible characters within the
 * text, which the helpers for names and code also add.
 */
import type Token from 'markdown-it/lib/token.mjs'
import { linkTarget } from '../../../app/content/markdown/linkTarget'
import { plainText } from '../../../app/content/markdown/syntax/plainText'
import { markRuns } from '../../../app/ui/text/markRuns'
import { splitCode } from '../../../app/ui/text/splitCode'
import { splitWhole } from '../../../app/ui/text/splitRuns'
import { textDirection } from '../../../app/ui/text/textDirection'
import type { Formula } from '../formulas'
import type { Face } from './faces'
import { isolated, type Piece, type Style } from './lines'

/**
 * The faces to try for each kind of text, handed down unchanged through all nested marks.
 */
export type Inks = Record<'regular' | 'bold' | 'code', readonly Face[]>

const ISOLATES: Record<string, string> = { ltr: '\u2066', rtl: '\u2067' }
const POP_ISOLATE = '\u2069'

/** The name of a person or file, in its own direction. */
export function isolatedName(name: string) {
  // A name that shows no direction counts as left to right, so there is an isolate to open in
  // either case.
  const direction = textDirection(name) ?? 'ltr'
  return `${ISOLATES[direction]}${markRuns(splitWhole(name, direction))}${POP_ISOLATE}`
}

/** Code with invisible marks that let its Persian and Arabic phrases run from right to left. */
export const markPhrases = (code: string) =>
  splitCode(code)
    .map((part) => (typeof part === 'string' ? part : `${ISOLATES.rtl}${markRuns(part)}${POP_ISOLATE}`))
    .join('')

/** The text of a paragraph, heading or cell with its marks. */
export function toPieces({ children }: Token, plain: Style, inks: Inks): Piece[] {
  const pieces: Piece[] = []
  // The bottom entry belongs to the text outside all marks and stays as long as the tokens are
  // balanced.
  const opened = [{ style: plain, end: '' }]
  for (const token of children ?? []) {
    const { style, end } = opened.at(-1)!
    if (token.nesting === 1) {
      const isolate = ISOLATES[token.attrGet('dir') ?? ''] ?? ''
      pieces.push({ text: isolate, style })
      // Later values win, so a mark inside another changes only what it names. The closing
      // character is kept only if an isolate was opened, so the two stay in pairs.
      opened.push({ style: { ...style, ...markOf(token, style, inks) }, end: isolate && POP_ISOLATE })
    } else if (token.nesting === -1) {
      pieces.push({ text: end, style })
      opened.pop()
    } else pieces.push(toPiece(token, style, inks))
  }
  return pieces
}

function toPiece(token: Token, style: Style, inks: Inks): Piece {
  // Relative to the text around it: 9.68 within a paragraph of size 11.
  const code = { ...style, faces: inks.code, size: style.size * 0.88, ground: '#f0f0f5' }
  switch (token.type) {
    case 'softbreak':
    case 'hardbreak':
      return { text: '\n', style }
    case 'code_inline':
      return { text: isolated(markPhrases(token.content)), style: code }
    case 'task':
      // The attribute's presence counts, whatever its value.
      return { text: token.attrGet('checked') === null ? '☐ ' : '☑ ', style }
    case 'image': {
      const address = token.attrGet('src') ?? ''
      const link = linkTarget(address) ?? undefined
      // A picture isn't drawn but named by its description, or by its address when that is empty.
      // Its own link replaces one around it, even when it has none.
      return { text: plainText(token.children ?? []) || address, style: { ...style, link } }
    }
    case 'math_inline': {
      const formula: Formula | null = token.meta.formula
      // One placeholder character carries the formula through the line breaking. A formula that
      // couldn't be drawn appears as its source, set like code.
      return formula ? { text: '\uFFFC', style, formula } : { text: isolated(token.content), style: code }
    }
    default:
      // Text tokens are read from meta, which must have been filled with their runs beforehand.
      return { text: token.type === 'text' ? markRuns(token.meta) : token.content, style }
  }
}

/**
 * Returns only what the mark changes; an unknown tag changes nothing.
 */
function markOf(token: Token, { size, link }: Style, inks: Inks): Partial<Style> {
  switch (token.tag) {
    case 'strong':
      return { faces: inks.bold }
    case 'em':
      return { isSlanted: true }
    case 's':
      return { isStruck: true }
    case 'mark':
      return { ground: '#fff3b0' }
    case 'sup':
      // At size 11 this gives 7.7, lifted by 3.85. A second one inside it gives 5.39, and its rise
      // replaces the first instead of adding to it.
      return { size: size * 0.7, rise: size * 0.35 }
    case 'sub':
      return { size: size * 0.7, rise: -size * 0.15 }
    case 'a':
      // An address that isn't accepted leaves the link around it, if there is one.
      return { link: linkTarget(token.attrGet('href') ?? '') ?? link }
    default:
      return {}
  }
}
