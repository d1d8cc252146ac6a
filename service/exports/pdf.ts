import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import createBidi from 'bidi-js'
import PDFDocument from 'pdfkit'
import type { ExportedMessage } from './exportMessages'

const FONTS = join(dirname(createRequire(import.meta.url).resolve('vazirmatn/package.json')), 'fonts/ttf')
const MARGIN = 56
const LINE_HEIGHT = 1.75

/** Any features at all make the writer shape a run as a whole, which joins Arabic letters. */
const SHAPED = { lineBreak: false, features: ['liga'] } satisfies PDFKit.Mixins.TextOptions

const ARABIC_DIGIT = /[\u0660-\u0669\u06F0-\u06F9]/

const bidi = createBidi()

export function toPdf(title: string, messages: ExportedMessage[]): Promise<Uint8Array<ArrayBuffer>> {
  const document = new PDFDocument({ size: 'A4', margin: MARGIN, info: { Title: title } })
  document.registerFont('regular', join(FONTS, 'Vazirmatn-Regular.ttf'))
  document.registerFont('bold', join(FONTS, 'Vazirmatn-Bold.ttf'))
  const chunks: Buffer[] = []
  const finished = new Promise<Uint8Array<ArrayBuffer>>((resolve, reject) => {
    document.on('data', (chunk: Buffer) => chunks.push(chunk))
    document.on('end', () => resolve(new Uint8Array(Buffer.concat(chunks))))
    document.on('error', reject)
  })

  const write = (text: string, font: 'regular' | 'bold', size: number, direction?: Direction) => {
    document.font(font).fontSize(size)
    for (const line of printable(text).split('\n')) {
      // An English paragraph in a Persian answer keeps its full stop at its own end.
      writeParagraph(document, line, size, direction ?? directionOf(/\p{L}/u.test(line) ? line : text))
    }
  }
  write(title, 'bold', 18)
  for (const { author, content } of messages) {
    document.y += 14
    // A name alone at the foot of a page would belong to nothing.
    if (document.y > document.page.height - MARGIN - 60) document.addPage()
    write(author, 'bold', 9, directionOf(content))
    write(content, 'regular', 11)
  }
  document.end()
  return finished
}

type Direction = 'rtl' | 'ltr'

const directionOf = (text: string): Direction =>
  bidi.getEmbeddingLevels(text).paragraphs[0]?.level ? 'rtl' : 'ltr'

/** Without emphasis marks, and without what the font cannot draw. */
const printable = (text: string) =>
  text.replaceAll('\t', '  ').replace(/\r|\*\*|^#+ |^```.*\n?|\p{Extended_Pictographic}|\uFE0F/gmu, '')

function writeParagraph(document: PDFKit.PDFDocument, text: string, size: number, direction: Direction) {
  const width = document.page.width - 2 * MARGIN
  const widthOf = (run: string) => document.widthOfString(run, SHAPED)

  for (const line of breakLines(text, width, widthOf)) {
    const height = size * LINE_HEIGHT
    if (document.y + height > document.page.height - MARGIN) document.addPage()
    const y = document.y
    const runs = toVisualRuns(line, direction).map((run) => ({ run, width: widthOf(run) }))
    const lineWidth = runs.reduce((sum, run) => sum + run.width, 0)
    let x = direction === 'rtl' ? MARGIN + width - lineWidth : MARGIN
    for (const { run, width: runWidth } of runs) {
      document.text(run, x, y, SHAPED)
      x += runWidth
    }
    document.y = y + height
  }
}

function breakLines(text: string, width: number, widthOf: (text: string) => number) {
  const lines = ['']
  for (const word of text.split(/(?<=\s)/)) {
    if (widthOf((lines.at(-1)! + word).trimEnd()) <= width) {
      lines[lines.length - 1] += word
      continue
    }
    if (lines.at(-1)) lines.push('')
    // A word wider than the page, such as a long address, is cut where it must be.
    for (const character of word) {
      if (widthOf(lines.at(-1)! + character) > width) lines.push('')
      lines[lines.length - 1] += character
    }
  }
  return lines.map((line) => line.trimEnd())
}

/** Pieces of one direction, in the order in which they stand on the page from left to right. */
export function toVisualRuns(line: string, direction: Direction): string[] {
  const { levels } = bidi.getEmbeddingLevels(line, direction)
  const runs: { text: string; level: number }[] = []
  let position = 0
  for (const piece of line.match(/[\u0660-\u0669\u06F0-\u06F9]+|[^\u0660-\u0669\u06F0-\u06F9]/gu) ?? []) {
    const level = levels[position]!
    const isNumber = ARABIC_DIGIT.test(piece)
    const last = runs.at(-1)
    // The shaper turns Arabic digits round as if they were letters, so they come turned round.
    if (isNumber) runs.push({ text: [...piece].reverse().join(''), level })
    else if (last && last.level === level && !ARABIC_DIGIT.test(last.text)) last.text += piece
    else runs.push({ text: piece, level })
    position += piece.length
  }

  const highest = Math.max(0, ...runs.map((run) => run.level))
  for (let level = highest; level > 0; level--) {
    for (let start = 0; start < runs.length; start++) {
      let end = start
      while (end < runs.length && runs[end]!.level >= level) end++
      runs.splice(start, end - start, ...runs.slice(start, end).reverse())
      start = end
    }
  }
  return runs.map(({ text, level }) =>
    level % 2
      ? [...text].map((character) => bidi.getMirroredCharacter(character) ?? character).join('')
      : text,
  )
}
