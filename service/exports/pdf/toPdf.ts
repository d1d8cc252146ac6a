/*
 * Writes a conversation as an A4 document and returns its bytes: the title first, then each
 * message under its author's name with its files after it. Answers are parsed as Markdown, and
 * writeBlocks and writeBlock walk their tokens, calling each other for lists and quotations; other
 * messages are written line by line as plain text. A box passed down through the calls says where
 * to write, and is copied with changes rather than altered, except for the marker, which the paper
 * empties. All writing goes to one paper in order, so each step is awaited.
 */
import type Token from 'markdown-it/lib/token.mjs'
import PDFDocument from 'pdfkit'
import { wordsIn } from '../../../app/content/markdown/drawing/wordsIn'
import { markRuns } from '../../../app/ui/text/markRuns'
import { splitWhole } from '../../../app/ui/text/splitRuns'
import { type Direction, textDirection } from '../../../app/ui/text/textDirection'
import { isPersian } from '../../isPersian'
import { parseAnswer } from '../answerMarkdown'
import type { ExportedMessage } from '../exportMessages'
import type { Formula, Typeset } from '../formulas'
import { facesFor, readFaces } from './faces'
import { fitColumns } from './fitColumns'
import type { Piece } from './lines'
import { type Box, createPaper } from './paper'
import { type Inks, isolatedName, markPhrases, toPieces } from './pieces'

const MARGIN = 56
const BODY = 11
/**
 * By level, starting with the first; the two lowest are as large as the body and differ only in
 * being bold.
 */
const HEADINGS = [17, 15, 13, 12, BODY, BODY]
const INDENT = 20
const NARROWEST = 120
/**
 * The limit for a formula, below the roughly 730 points between the margins of an A4 page, so that
 * its padding fits too.
 */
const TALLEST = 650
const CELL_GAP = 14
const GREY = '#6b6b76'
const LINE = '#d5d5de'

export async function toPdf(
  title: string,
  messages: ExportedMessage[],
  typeset: Typeset,
  around?: Direction,
): Promise<Uint8Array<ArrayBuffer>> {
  const document = new PDFDocument({ size: 'A4', margin: MARGIN, info: { Title: title } })
  // Faces are chosen by name later on, so all must be registered before anything is measured or
  // written.
  for (const [face, file] of await readFaces()) document.registerFont(face, file)
  const chunks: Buffer[] = []
  // Listens before the first word is written, so that no chunk is missed and an error rejects the
  // promise.
  const finished = new Promise<Uint8Array<ArrayBuffer>>((resolve, reject) => {
    document.on('data', (chunk: Buffer) => chunks.push(chunk))
    document.on('end', () => resolve(new Uint8Array(Buffer.concat(chunks))))
    document.on('error', reject)
  })
  const paper = createPaper(document)
  const page = { left: MARGIN, width: document.page.width - 2 * MARGIN }

  // The given style comes last and can replace the face and size chosen here.
  const writeLine = (text: string, box: Box, style: object) =>
    paper.write([{ text, style: { faces: facesFor(text).regular, size: BODY, ...style } }], box)

  await writeLine(
    isolatedName(title),
    { ...page, direction: directionOf(title) },
    { faces: facesFor(title).bold, size: 18 },
  )
  for (const { author, role, content, files } of messages) {
    const isAnswer = role === 'ASSISTANT'
    const { tokens, direction = 'ltr' } = isAnswer
      ? await parseAnswer(content, typeset, around)
      : { tokens: [], direction: textDirection(content, around) ?? around }
    const box = { ...page, direction }
    paper.skip(16)
    // Keeps a name with the first lines of its message.
    paper.keepTogether(60)
    await writeLine(isolatedName(author), box, { faces: facesFor(author).bold, size: 9, color: GREY })
    if (isAnswer) await writeBlocks(tokens, box, facesFor(content))
    else {
      for (const line of content.split('\n')) {
        // Each line may run its own way; one without a direction follows the message.
        const own = textDirection(line, direction) ?? direction
        await writeLine(markRuns(splitWhole(line, own)), { ...box, direction: own }, {})
      }
    }
    for (const { name, url } of files) {
      await writeLine(isolatedName(name), { ...box, ...inside(box), marker: { text: '•' } }, { link: url })
    }
  }
  // Only this lets the stream end, and with it the promise that is returned, so it has to follow
  // the last write.
  document.end()
  return finished

  async function writeBlocks(tokens: readonly Token[], box: Box, inks: Inks) {
    for (let at = 0; at < tokens.length; at++) {
      // Takes a block with everything inside it, then goes on after its closing token.
      const end = closing(tokens, at)
      await writeBlock(tokens.slice(at, end + 1), box, inks)
      at = end
    }
  }

  // Expects the tokens of one block, from opening to closing. A direction of its own is passed on
  // to what it contains. Kinds that aren't listed write nothing.
  async function writeBlock(tokens: readonly Token[], around: Box, inks: Inks) {
    const [token] = tokens as [Token]
    const direction = (token.attrGet('dir') as Direction) ?? around.direction
    const box = { ...around, direction }
    // The inline token with the text comes right after the opening one in headings and paragraphs.
    const write = async (size: number, faces = inks.regular) =>
      paper.write(toPieces(tokens[1]!, { faces, size }, inks), box)

    switch (token.type) {
      case 'heading_open':
        paper.skip(8)
        paper.keepTogether(60)
        // The digit of the tag picks the size: h2 gives index 1, which is 15.
        return write(HEADINGS[Number(token.tag[1]) - 1]!, inks.bold)
      case 'paragraph_open':
        await write(BODY)
        // Markdown-it hides the paragraphs of tight lists, which therefore get no gap.
        return token.hidden || paper.skip(4, box)
      case 'bullet_list_open':
      case 'ordered_list_open':
        await writeItems(
          tokens.slice(1, -1),
          Number(token.attrGet('start') ?? 1),
          token.tag === 'ol',
          box,
          inks,
        )
        // Only a list at the outermost level is followed by a gap.
        return token.level || paper.skip(4, box)
      case 'blockquote_open': {
        const x = direction === 'rtl' ? box.left + box.width - 2 : box.left
        const bar = { x, width: 2, color: LINE }
        paper.skip(4, box)
        // The bar joins the grounds already there, so a quotation within another shows both, and
        // every strip inside repeats them across pages.
        await writeBlocks(
          tokens.slice(1, -1),
          { ...box, ...inside(box), grounds: [...(box.grounds ?? []), bar] },
          inks,
        )
        return paper.skip(4, box)
      }
      case 'table_open':
        return writeTable(tokens, box, inks)
      case 'fence':
      case 'code_block':
        return writeCode(token.content, box, inks)
      case 'math_block': {
        const formula: Formula | null = token.meta.formula
        if (!formula) return writeCode(token.content, box, inks)
        const { width, ascent, descent } = formula
        // Starts from 12 and shrinks until the formula fits both ways: one 60 times as wide as its
        // size gets about 8 on a full line of 483 points.
        const size = Math.min(BODY + 1, box.width / width, TALLEST / (ascent + descent))
        const style = { faces: inks.regular, size }
        const pieces = [
          { text: '\uFFFC', style, formula },
          { text: token.info, style },
        ]
        await paper.write(pieces, { ...box, align: 'center' })
        return paper.skip(4, box)
      }
      case 'hr':
        paper.skip(8, box)
        return paper.rule(box, LINE)
    }
  }

  async function writeItems(
    tokens: readonly Token[],
    first: number,
    isNumbered: boolean,
    box: Box,
    inks: Inks,
  ) {
    let number = first
    // Persian digits need both a list from right to left and Persian words in it.
    const digits = box.direction === 'rtl' && isPersian(wordsIn(tokens)) ? 'fa' : 'en'
    for (let at = 0; at < tokens.length; at++) {
      const end = closing(tokens, at)
      const isTask = tokens[at]!.attrGet('class') === 'task-item'
      // A new object for each item, since writing empties it. A task has a box in its text already
      // and needs no bullet, but keeps its number in a numbered list.
      const marker = { text: isNumbered ? `${(number++).toLocaleString(digits)}.` : isTask ? '' : '•' }
      await writeBlocks(tokens.slice(at + 1, end), { ...box, ...inside(box), marker }, inks)
      at = end
    }
  }

  async function writeCode(code: string, box: Box, inks: Inks) {
    const ground = { x: box.left, width: box.width, color: '#f4f4f8' }
    const inner = {
      left: box.left + 10,
      width: box.width - 20,
      direction: 'ltr' as const,
      grounds: [...(box.grounds ?? []), ground],
      lineHeight: 1.5,
    }
    // Takes away just one newline at the end, which would add an empty line to the frame.
    const text = code.replace(/\n$/, '')
    // The frame's first lines alone at the foot of a page would be an empty strip.
    paper.keepTogether(40)
    // Gaps with the outer box lie outside the frame; those with the inner one are painted in its
    // colour and form its padding.
    paper.skip(4, box)
    paper.skip(7, inner)
    await paper.write([{ text: markPhrases(text), style: { faces: inks.code, size: 9 } }], inner)
    paper.skip(7, inner)
    paper.skip(8, box)
  }

  async function writeTable(tokens: readonly Token[], box: Box, inks: Inks) {
    const rows: { pieces: Piece[]; align: Box['align'] }[][] = []
    for (const [at, token] of tokens.entries()) {
      if (token.type === 'tr_open') rows.push([])
      if (token.type !== 'th_open' && token.type !== 'td_open') continue
      const faces = token.type === 'th_open' ? inks.bold : inks.regular
      const pieces = toPieces(tokens[at + 1]!, { faces, size: 10 }, inks)
      // The alignment is found in the cell's style: text-align:right gives right. Left or none
      // gives undefined, and the direction decides.
      const align = /center|right/.exec(token.attrGet('style') ?? '')?.[0] as Box['align']
      rows.at(-1)!.push({ pieces, align })
    }
    // The first row sets the number of columns, and every row must have a cell for each.
    const columns = rows[0]!.map((_, column) => {
      const cells = rows.map((row) => paper.neededWidths(row[column]!.pieces, box.direction))
      const widest = (part: 'line' | 'word') =>
        Math.ceil(Math.max(...cells.map((cell) => cell[part]))) + CELL_GAP
      // One very long word may claim no more than a third of the table as its column's least
      // width.
      return { line: widest('line'), word: Math.min(widest('word'), box.width / 3) }
    })
    const widths = fitColumns(columns, box.width)
    paper.skip(4, box)
    for (const row of rows) {
      let offset = 0
      const cells = row.map(({ pieces, align }, column) => {
        const width = widths[column]!
        // From right to left the first column stands at the right edge. With left 56, table width
        // 483 and column width 100, its text starts at 453 and ends at 539, the edge itself; from
        // left to right it would run from 56 to 142.
        const left =
          box.direction === 'rtl' ? box.left + box.width - offset - width + CELL_GAP : box.left + offset
        offset += width
        return { pieces, box: { ...box, left, width: width - CELL_GAP, align } }
      })
      await paper.writeBeside(cells, box)
      paper.rule(box, LINE)
    }
    paper.skip(8, box)
  }
}

const directionOf = (text: string): Direction => textDirection(text) ?? 'ltr'

/** The room beside a list's marks or a quotation's bar. Deep down nothing is indented any more. */
function inside({ left, width, direction }: Box) {
  // Each level takes 20 points until 120 or fewer are left, so deep nesting can't bring the width
  // to zero.
  const indent = width > NARROWEST ? INDENT : 0
  return { left: direction === 'rtl' ? left : left + indent, width: width - indent }
}

/**
 * The index of the token that closes this one, or its own index if it opens nothing. Everything
 * between lies at a deeper level, so the first token back at the same level is the end. An opening
 * token without its closing one would make this fail.
 */
function closing(tokens: readonly Token[], open: number) {
  if (tokens[open]!.nesting !== 1) return open
  let at = open + 1
  while (tokens[at]!.level !== tokens[open]!.level) at++
  return at
}
