import createBidi from 'bidi-js'
import type { Direction } from '../../../app/ui/text/textDirection'
import type { Formula } from '../formulas'
import { type Face, faceFor } from './faces'

export interface Style {
  faces: readonly Face[]
  size: number
  color?: string
  ground?: string
  link?: string
  isSlanted?: boolean
  isStruck?: boolean
  /** How far above the line it stands. */
  rise?: number
}

export interface Piece {
  text: string
  style: Style
  formula?: Formula
}

/** Letters of one face, style and direction. */
export interface Run extends Piece {
  face: Face
  level: number
  width: number
}

/** Its runs from left to right. */
export interface Line {
  runs: Run[]
  width: number
}

type Measure = (text: string, face: Face, size: number) => number

/** Around code, so that its signs keep their places in a right-to-left line. */
export const isolated = (text: string) => `\u2066${text}\u2069`

/** Invisible characters that aren't written to the PDF. */
const UNWRITTEN = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069\ufeff\p{Cc}]/u
const INVISIBLE = /\p{Default_Ignorable_Code_Point}|\p{M}/u
/** Lines break around blanks, and between the letters of scripts without them. */
const WORD =
  /\s+|[「『（【〈《]*[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}][、。，．：；？！」』）】〉》ぁぃぅぇぉっゃゅょァィゥェォッャュョー]*|[^\s\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}「『（【〈《]{1,200}|./gsu
/** PDFKit reverses text that begins in a right-to-left script, including digits. */
const TURNED = /^[\p{sc=Common}\p{sc=Inherited}]*[\p{sc=Arabic}\p{sc=Hebrew}]/u

/** In "۳x" only the digit is turned. */
const OTHER_LETTER = /(?!\p{sc=Arabic}|\p{sc=Hebrew})\p{L}/u

/** bidi-js reads UTF-16 units, and would take each half for a Latin letter. */
const EMOJI = /[\u{1f300}-\u{1faff}]/gu

const bidi = createBidi()
const segmenter = new Intl.Segmenter()

/** One after the other, since a text may have thousands. */
export function* breakLines(
  pieces: Piece[],
  direction: Direction,
  width: number,
  measure: Measure,
): Generator<Line> {
  for (const paragraph of splitAtBreaks(pieces)) {
    let line: Run[] = []
    let filled = 0
    let isWrapped = false
    for (const word of toWords(paragraph, direction, measure)) {
      const isBlank = !word[0]?.text.trim()
      for (const part of widthOf(word) > width && !isBlank ? cutWord(word, width, filled, measure) : [word]) {
        if (filled + widthOf(part) > width && !isBlank && filled) {
          yield toLine(line)
          line = []
          filled = 0
          isWrapped = true
        }
        // A blank at which the line was broken is gone, but one that begins the paragraph indents it.
        if (isBlank && !filled && isWrapped) continue
        line.push(...part)
        filled += widthOf(part)
      }
    }
    yield toLine(line)
  }
}

/** How wide a column must be to break no line, and to cut no word. */
export function neededWidths(pieces: Piece[], direction: Direction, measure: Measure) {
  const lines = splitAtBreaks(pieces).map((line) => Array.from(toWords(line, direction, measure), widthOf))
  const lengths = lines.map((words) => words.reduce((sum, width) => sum + width, 0))
  return { line: Math.max(...lengths), word: Math.max(0, ...lines.flat()) }
}

/** Converts a run so that PDFKit writes it in visual order. */
export function toWritten({ text, level }: Pick<Run, 'text' | 'level'>) {
  const isRightToLeft = level % 2 === 1
  if (!isRightToLeft && !TURNED.test(text)) return text
  const letters = Array.from(segmenter.segment(text), ({ segment }) =>
    isRightToLeft ? (bidi.getMirroredCharacter(segment) ?? segment) : segment,
  )
  return (TURNED.test(text) === isRightToLeft ? letters : letters.reverse()).join('')
}

function splitAtBreaks(pieces: Piece[]): Piece[][] {
  const paragraphs: Piece[][] = [[]]
  for (const piece of pieces) {
    for (const [index, text] of piece.text.replaceAll('\t', '  ').split('\n').entries()) {
      if (index) paragraphs.push([])
      paragraphs.at(-1)!.push({ ...piece, text })
    }
  }
  return paragraphs
}

function* toWords(pieces: Piece[], direction: Direction, measure: Measure): Generator<Run[]> {
  const text = pieces.map((piece) => piece.text).join('')
  const { levels } = bidi.getEmbeddingLevels(text.replace(EMOJI, '☆☆'), direction)
  const owners = pieces.flatMap((piece) => Array<Piece>(piece.text.length).fill(piece))
  for (const { 0: word, index } of text.matchAll(WORD)) {
    const runs: Run[] = []
    let position = index
    for (const character of word) {
      const { style, formula } = owners[position]!
      const level = levels[position]!
      position += character.length
      if (UNWRITTEN.test(character)) continue
      const last = runs.at(-1)
      const face = last && INVISIBLE.test(character) ? last.face : faceFor(character, style.faces)
      const goesOn =
        last?.style === style &&
        last.level === level &&
        last.face === face &&
        !formula &&
        !last.formula &&
        !(TURNED.test(last.text) && OTHER_LETTER.test(character))
      if (goesOn) last.text += character
      else runs.push({ text: character, style, formula, level, face, width: 0 })
    }
    yield runs.map((run) => measured(run, measure))
  }
}

const measured = (run: Run, measure: Measure): Run => {
  const { text, face, style, formula } = run
  return { ...run, width: formula ? formula.width * style.size : measure(text, face, style.size) }
}

const widthOf = (runs: Run[]) => runs.reduce((sum, { width }) => sum + width, 0)

/** Breaks words that are wider than the page. */
function cutWord(word: Run[], width: number, filled: number, measure: Measure): Run[][] {
  const parts: Run[][] = [[]]
  for (const run of word) {
    let rest: Run | undefined
    for (const text of run.text) {
      const letter = measured({ ...run, text }, measure)
      if (filled + letter.width > width) {
        parts.push([])
        filled = 0
        rest = undefined
      }
      filled += letter.width
      if (rest) rest.text += text
      else {
        rest = letter
        parts.at(-1)!.push(rest)
      }
    }
  }
  return parts.map((runs) => runs.map((run) => measured(run, measure)))
}

function toLine(words: Run[]): Line {
  while (words.length && !words.at(-1)!.text.trim()) words.pop()
  const runs = inVisualOrder(words.reduce(join, []))
  return { runs, width: widthOf(runs) }
}

/** Words of one left-to-right run are written in one go. */
function join(runs: Run[], run: Run): Run[] {
  const last = runs.at(-1)
  const areAlike = last?.style === run.style && last.face === run.face && last.level === run.level
  const isPlain = run.level % 2 === 0 && !run.formula && !last?.formula
  if (!last || !areAlike || !isPlain || TURNED.test(last.text) || TURNED.test(run.text)) return [...runs, run]
  return [...runs.slice(0, -1), { ...last, text: last.text + run.text, width: last.width + run.width }]
}

/** Rule L2 of the bidirectional algorithm. */
function inVisualOrder(line: readonly Run[]): Run[] {
  const runs = [...line]
  for (let level = Math.max(0, ...runs.map((run) => run.level)); level > 0; level--) {
    for (let start = 0; start < runs.length; start++) {
      let end = start
      while (end < runs.length && runs[end]!.level >= level) end++
      runs.splice(start, end - start, ...runs.slice(start, end).reverse())
      start = end
    }
  }
  return runs
}
