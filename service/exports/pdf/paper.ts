/*
 * Breaks styled pieces of text into lines and draws them with their grounds, markers and formulas,
 * strip by strip down a PDF page. The document's own y is the cursor that all functions share:
 * advance makes room for a strip, fill paints its grounds and moves the cursor, and writeRow then
 * draws on the strip. Text goes from layOut through writeRow and drawLine to drawRun. Both writing
 * methods pause between lines, so a caller must await each before the next call, or their lines
 * would mix.
 */
import drawSvg from 'svg-to-pdfkit'
import type { Direction } from '../../../app/ui/text/textDirection'
import { answerParser } from '../answerMarkdown'
import { yieldToEventLoop } from '../yieldToEventLoop'
import { FACES, facesFor } from './faces'
import { breakLines, type Line, neededWidths, type Piece, type Run, toWritten } from './lines'

/** Where on the page to write. */
export interface Box {
  left: number
  width: number
  direction: Direction
  align?: 'center' | 'right'
  lineHeight?: number
  /** Stands beside the first line that is written. */
  marker?: { text: string }
  /** Drawn behind all its lines. */
  grounds?: { x: number; width: number; color: string }[]
}

const { escapeHtml, unescapeAll } = answerParser.utils
const INK = '#1b1b1f'
const LINK = '#3b41d6'
const MARKER_GAP = 7
/**
 * Stands in for the height of a line with no runs: 10 × 1.75 gives 17.5 points.
 */
const EMPTY_LINE = 10
const ARABIC = /\p{sc=Arabic}/u

/** Writes lines from the top to the bottom of each page. */
export function createPaper(document: PDFKit.PDFDocument) {
  // Asked anew each time, because the current page changes whenever one is added.
  const bottom = () => document.page.height - document.page.margins.bottom
  // Leaves its face and size set on the document, so drawRun sets both again before it writes.
  const measure = (text: string, face: string, size: number) =>
    document.font(face).fontSize(size).widthOfString(text)
  const layOut = (pieces: Piece[], { direction, width }: Pick<Box, 'direction' | 'width'>) =>
    breakLines(pieces, direction, width, measure)

  // Draws and reserves nothing. What is higher than a whole page still gets only one new page and
  // runs past its foot.
  function keepTogether(height: number) {
    if (document.y + height > bottom()) document.addPage()
  }

  /** The top of a new strip. */
  function advance(height: number, box?: Partial<Box>) {
    keepTogether(height)
    return fill(height, box)
  }

  // Doesn't look for the end of the page: advance does that beforehand, and skip cuts its height
  // to what is left.
  function fill(height: number, { grounds = [] }: Partial<Box> = {}) {
    const top = document.y
    // Without the overlap viewers show a hair's breadth between the strips.
    for (const { x, width, color } of grounds) document.rect(x, top, width, height + 0.4).fill(color)
    // Leaves out the extra 0.4, so that the next strip starts on top of the overlap.
    document.y = top + height
    return top
  }

  /** Gives each run of the words in a drawing its place and face. */
  const placeWords = (svg: string) =>
    svg.replace(/(<text [^>]*font-size="([\d.]+)px")[^>]*>([^<]*)<\/text>/g, (_, tag, size, escaped) => {
      // Measured as letters, not as entities: an escaped ampersand would otherwise count as five
      // characters.
      const text = unescapeAll(escaped)
      const style = { faces: facesFor(text).regular, size: Number(size) }
      // The endless width keeps all words on one line, so the first line holds every run.
      const [line] = layOut([{ text, style }], { direction: 'ltr', width: Number.POSITIVE_INFINITY })
      let x = 0
      return line!.runs
        .map((run) => {
          // Attributes that stood after the font size are dropped, and each run starts where the
          // widths before it end. Without xml:space, spaces at the edges of a run could be lost.
          const place = `x="${x}" font-family="${run.face}" xml:space="preserve"`
          x += run.width
          return `${tag} ${place}>${escapeHtml(toWritten(run))}</text>`
        })
        .join('')
    })

  // Reaches from one size above the baseline to 0.4 below it: at size 10 and baseline 100, from 90
  // to 104.
  function drawGround({ width, style: { size, ground } }: Run, x: number, baseline: number) {
    if (ground) document.rect(x - 1.5, baseline - size, width + 3, size * 1.4).fill(ground)
  }

  function drawRun(run: Run, x: number, baseline: number) {
    const { style, face, width, formula } = run
    const { size, link, isStruck, rise = 0 } = style
    if (formula) {
      // Ascent and descent are multiples of the font size. With an ascent of 1.2, size 12 and
      // baseline 300, the drawing's top is at 285.6.
      const { svg, ascent, descent } = formula
      const box = {
        width,
        height: (ascent + descent) * size,
        assumePt: true,
        // Without these it would read any file.
        fontCallback: (name: string) => FACES.find((face) => face === name) ?? 'regular',
        imageCallback: () => '',
      }
      // The drawer has no current colour for strokes.
      drawSvg(document, placeWords(svg).replaceAll('currentColor', 'black'), x, baseline - ascent * size, box)
      return
    }
    const color = style.color ?? (link ? LINK : INK)
    // Arabic letters are never slanted.
    const oblique = style.isSlanted && !ARABIC.test(run.text)
    document.font(face).fontSize(size).fillColor(color)
    // The lines are already broken, so PDFKit mustn't break them again. Since y grows downwards, a
    // positive rise lifts the text and a negative one lowers it.
    document.text(toWritten(run), x, baseline - rise, { lineBreak: false, baseline: 'alphabetic', oblique })
    if (isStruck) document.rect(x, baseline - size * 0.3, width, 0.6).fill(color)
    if (link) document.link(x, baseline - size, width, size * 1.3, link)
  }

  // Places the runs from left to right in the order they come. Centring wins over direction: with
  // left 56 and 400 points to spare, a centred line starts at 256, and one at the right at 456.
  function drawLine({ runs, width }: Line, box: Box, baseline: number) {
    const gap = box.width - width
    const isAtRight = box.direction === 'rtl' || box.align === 'right'
    let x = box.left + (box.align === 'center' ? gap / 2 : isAtRight ? gap : 0)
    const places = runs.map((run) => {
      const place = { run, x }
      x += run.width
      return place
    })
    // All grounds first, since each is a little wider than its letters.
    for (const { run, x } of places) drawGround(run, x, baseline)
    for (const { run, x } of places) drawRun(run, x, baseline)
  }

  /** Writes one line in each box, side by side. */
  function writeRow(lines: { line: Line; box: Box }[], around: Box) {
    const { lineHeight = 1.75 } = around
    // Half of the extra height goes above the letters and half below. At size 11 and 1.75 that is
    // 13.475 above the baseline and 5.775 below, 19.25 in all. A tall formula pushes either side
    // further, with 0.2 of its size as air.
    const gap = (lineHeight - 1) / 2
    let ascent = 0
    let descent = 0
    for (const { style, formula } of lines.flatMap(({ line }) => line.runs)) {
      ascent = Math.max(ascent, style.size * Math.max(0.85 + gap, (formula?.ascent ?? 0) + 0.2))
      descent = Math.max(descent, style.size * Math.max(0.15 + gap, (formula?.descent ?? 0) + 0.2))
    }
    const height = ascent + descent || EMPTY_LINE * lineHeight
    // Only after this is the top known, since it may have opened a new page.
    const top = advance(height, around)
    for (const { line, box } of lines) drawLine(line, box, top + ascent)
    // Writing has moved it.
    document.y = top + height
  }

  // Empties the marker in the object it was given. Copies of a box share that object, so whichever
  // block writes the first line takes the marker and later ones find none.
  function takeMarker({ marker, direction, left, width }: Box) {
    if (!marker?.text) return []
    const pieces = [{ text: marker.text, style: { faces: ['regular', 'world'] as const, size: 11 } }]
    marker.text = ''
    const [line] = [...layOut(pieces, { direction, width })] as [Line]
    // Outside the text's edge: to the right of it when the text runs from right to left, otherwise
    // to the left.
    const x = direction === 'rtl' ? left + width + MARKER_GAP : left - MARKER_GAP - line.width
    return [{ line, box: { left: x, width: line.width, direction } }]
  }

  return {
    keepTogether,
    /** A gap ends with the page. */
    skip: (height: number, box?: Box) => void fill(Math.min(height, bottom() - document.y), box),
    neededWidths: (pieces: Piece[], direction: Direction) => neededWidths(pieces, direction, measure),
    rule(box: Box, color: string) {
      const y = advance(4, box)
      document.rect(box.left, y + 2, box.width, 0.6).fill(color)
    },
    async write(pieces: Piece[], box: Box) {
      for (const line of layOut(pieces, box)) {
        // The marker is offered with each line, but is empty after the first.
        writeRow([{ line, box }, ...takeMarker(box)], box)
        await yieldToEventLoop()
      }
    },
    /** The cells of a table's row. */
    async writeBeside(cells: { pieces: Piece[]; box: Box }[], around: Box) {
      // All cells are laid out before the first line is drawn, as the longest one decides how many
      // rows of lines follow. A table's row can therefore go on over the end of a page.
      const columns = cells.map(({ pieces, box }) => ({ box, lines: [...layOut(pieces, box)] }))
      const height = Math.max(...columns.map(({ lines }) => lines.length))
      for (let index = 0; index < height; index++) {
        writeRow(
          columns.flatMap(({ box, lines }) => lines.slice(index, index + 1).map((line) => ({ box, line }))),
          around,
        )
        await yieldToEventLoop()
      }
    },
  }
}
