import Token from 'markdown-it/lib/token.mjs'
import { formulaRules } from '../syntax/formulaRules'
import { lineBreakTags } from '../syntax/lineBreakTags'
import { createParser } from '../syntax/parser'
import { growingEnd } from './growingEnd'
import { HEAVIEST_PIECE, weightOf } from './weight'

/** A unit of rendering: a block, table row or list item. */
export interface Piece {
  /** Offset in the answer, stable while streaming. */
  key: number
  source: string
  tokens: readonly Token[]
  weight: number
}

export interface AnswerBlock extends Piece {
  /** A table's rows or a list's items. They are not among the block's own tokens. */
  rows: readonly Piece[]
  /** A list whose items are paragraphs. */
  isLoose: boolean
}

type Locate = (tokens: Token[]) => Pick<Piece, 'key' | 'source'>

const parser = createParser({ html: false }).use(lineBreakTags).use(formulaRules).use(growingEnd)

/** The blocks of a text that begins at the offset `base` of its answer. */
export function parseBlocks(text: string, base: number, isGrowing: boolean): AnswerBlock[] {
  try {
    const locate = locator(text, base)
    return groupAt(0, parser.parse(text, { isGrowing })).map((tokens) => toBlock(tokens, locate))
  } catch (error) {
    return parseApart(text, base, error)
  }
}

/** Parses paragraph by paragraph after an error, so that only the failing one is shown as source. */
function parseApart(text: string, base: number, error: unknown): AnswerBlock[] {
  const paragraphs = [...text.matchAll(/.+(?:\n.+)*/g)]
  if (paragraphs.length > 1)
    return paragraphs.flatMap((match) => parseBlocks(match[0], base + match.index, false))
  console.warn('[markdown] a block could not be parsed and is shown as its source', error)
  return [sourceBlock(base, text)]
}

/** A text that is shown as it was written. */
export function sourceBlock(key: number, source: string): AnswerBlock {
  return { key, source, tokens: [sourceToken(source)], weight: 1, rows: [], isLoose: false }
}

function toBlock(tokens: Token[], locate: Locate): AnswerBlock {
  const { type } = tokens[0]!
  const place = locate(tokens)
  const body = type === 'table_open' ? tokens.findIndex((token) => token.type === 'tbody_open') : -1
  if (body >= 0) {
    const rows = groupAt(2, tokens.slice(body + 1, -2)).map((row) => toPiece(row, locate(row)))
    return { ...toPiece([...tokens.slice(0, body), tokens.at(-1)!], place), rows, isLoose: false }
  }
  if (!type.endsWith('list_open')) return { ...toPiece(tokens, place), rows: [], isLoose: false }

  // One empty line makes every item a paragraph. The list knows that, so that its finished items needn't change.
  const paragraphs = tokens.filter((token) => token.tag === 'p' && token.level === 2)
  const isLoose = paragraphs.some(({ hidden }) => !hidden)
  for (const paragraph of paragraphs) paragraph.hidden = true
  const rows = groupAt(1, tokens.slice(1, -1)).map((item) => toPiece(item, locate(item)))
  return { ...toPiece([tokens[0]!, tokens.at(-1)!], place), rows, isLoose }
}

function toPiece(tokens: Token[], place: Pick<Piece, 'key' | 'source'>): Piece {
  const weight = weightOf(tokens)
  if (weight <= HEAVIEST_PIECE) return { ...place, tokens, weight }
  return { ...place, tokens: asSource(tokens, place.source), weight: HEAVIEST_PIECE / 2 }
}

/** A row or an item keeps the elements that hold it in its table or list. */
function asSource(tokens: Token[], source: string): Token[] {
  const frame = { tr_open: 2, list_item_open: 1 }[tokens[0]!.type] ?? 0
  return [...tokens.slice(0, frame), sourceToken(source), ...tokens.slice(tokens.length - frame)]
}

const sourceToken = (content: string) => Object.assign(new Token('source', '', 0), { content })

function groupAt(level: number, tokens: Token[]): Token[][] {
  const groups: Token[][] = []
  for (const token of tokens) {
    if (token.level === level && token.nesting >= 0 && token.map) groups.push([])
    groups.at(-1)?.push(token)
  }
  return groups
}

function locator(text: string, base: number): Locate {
  const lineStarts = [0, ...Array.from(text.matchAll(/\n/g), ({ index }) => index + 1)]
  return ([first]) => {
    const [start, end] = first!.map!.map((line) => lineStarts[line] ?? text.length)
    return { key: base + start!, source: text.slice(start, end) }
  }
}
