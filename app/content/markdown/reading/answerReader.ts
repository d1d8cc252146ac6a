import { type AnswerBlock, type Piece, parseBlocks } from './parseBlocks'
import { withoutWaitingLine } from './waitingLine'

/** The end of a link definition's label, wherever it stands; a footnote's isn't one. */
const DEFINITION = /\]:(?<!\[\^\w{1,40}\]:)/

/** Parses a streaming answer incrementally. Finished blocks and rows stay the same objects. */
export function createAnswerReader() {
  let source = ''
  let finished: AnswerBlock[] = []
  /** The unfinished table or list, with its finished rows. */
  let begun: AnswerBlock | undefined
  let base = 0

  function read(answer: string, isComplete: boolean): AnswerBlock[] {
    const text = answer.includes('\r') ? answer.replace(/\r\n?/g, '\n') : answer
    if (!text.startsWith(source.slice(0, base))) {
      finished = []
      begun = undefined
      base = 0
    }
    source = text

    // Link definitions may follow at the end of the text.
    if (isComplete && DEFINITION.test(text)) return keepUnlinked(parseBlocks(text, 0, false), finished)

    const head = begun ? tableHead(begun) : ''
    const tail = head + text.slice(base)
    const parsed = parseBlocks(isComplete ? tail : withoutWaitingLine(tail), base - head.length, !isComplete)
    const blocks = begun ? continued(begun, parsed, text) : parsed
    const all = [...finished, ...blocks]
    if (!isComplete) setAsideFinished(blocks)
    return all
  }

  /** A block or row has ended when the next one has begun. */
  function setAsideFinished(blocks: AnswerBlock[]) {
    const lastBreak = source.lastIndexOf('\n')
    const hasFirstLine = ({ key }: Piece) => key <= lastBreak
    const index = blocks.findLastIndex(hasFirstLine)
    const block = blocks[index]
    if (!block) return
    finished.push(...blocks.slice(0, index))
    const row = block.rows.findLastIndex(hasFirstLine)
    begun = row > 0 ? { ...block, rows: block.rows.slice(0, row) } : undefined
    base = row > 0 ? block.rows[row]!.key : block.key
  }

  return { read, textFrom: (key: number) => source.slice(key) }
}

/** Header and delimiter row, needed to parse further rows. */
function tableHead({ tokens, source }: AnswerBlock): string {
  return tokens[0]!.type === 'table_open' ? /^.*\n.*\n/.exec(source)![0] : ''
}

function continued(begun: AnswerBlock, parsed: AnswerBlock[], text: string): AnswerBlock[] {
  const [first, ...others] = parsed
  if (!first || first.tokens[0]!.type !== begun.tokens[0]!.type) return [begun, ...parsed]
  const joined = {
    ...begun,
    source: text.slice(begun.key, first.key + first.source.length),
    rows: [...begun.rows, ...first.rows],
    isLoose: begun.isLoose || first.isLoose,
  }
  return [joined, ...others]
}

/** Reuses blocks without a bracket, which can't contain a reference link. */
function keepUnlinked(blocks: AnswerBlock[], known: AnswerBlock[]): AnswerBlock[] {
  const knownByKey = new Map(known.map((block) => [block.key, block]))
  return blocks.map((block) => (!block.source.includes('[') && knownByKey.get(block.key)) || block)
}
