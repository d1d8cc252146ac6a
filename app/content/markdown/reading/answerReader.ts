import { type AnswerBlock, type Piece, parseBlocks } from './parseBlocks'
import { withoutWaitingLine } from './waitingLine'

/** The end of a link definition's label, wherever it stands; a footnote's isn't one. */
const DEFINITION = /\]:(?<!\[\^\w{1,40}\]:)/

/** Reads a growing answer and parses only its unfinished end again: finished blocks and rows keep their identity. */
export function createAnswerReader() {
  let source = ''
  let finished: AnswerBlock[] = []
  /** The table or list in which the unfinished end begins, with its finished rows. */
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

    // A link's address may be defined anywhere, also at the very end.
    if (isComplete && DEFINITION.test(text)) return keepUnlinked(parseBlocks(text, 0, false), finished)

    const head = begun ? tableHead(begun) : ''
    const tail = head + text.slice(base)
    const parsed = parseBlocks(isComplete ? tail : withoutWaitingLine(tail), base - head.length, !isComplete)
    const blocks = begun ? continued(begun, parsed, text) : parsed
    const all = [...finished, ...blocks]
    if (!isComplete) setAsideFinished(blocks)
    return all
  }

  /** The first line of a block or row decides whether the one before it has ended. */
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

/** The two lines without which further rows wouldn't be read as a table. */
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

/** Only blocks with a bracket can hold a link that found its address late. */
function keepUnlinked(blocks: AnswerBlock[], known: AnswerBlock[]): AnswerBlock[] {
  const knownByKey = new Map(known.map((block) => [block.key, block]))
  return blocks.map((block) => (!block.source.includes('[') && knownByKey.get(block.key)) || block)
}
