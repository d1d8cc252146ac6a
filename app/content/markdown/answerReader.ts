import type Token from 'markdown-it/lib/token.mjs'
import { completeTail } from './completeTail'
import { transcriptParser } from './parser'

export interface AnswerBlock {
  /** Where the block begins in the answer: it stays the same while the answer grows. */
  key: number
  tokens: readonly Token[]
  /** Code or a formula that is still being written. */
  isOpen: boolean
}

const DEFINITION = /^ {0,3}\[[^\]^][^\]]*\]:/m

/** Reads a growing answer and parses only its unfinished end again: finished blocks keep their identity. */
export function createAnswerReader() {
  let source = ''
  let finished: AnswerBlock[] = []
  let base = 0

  function read(answer: string, isComplete: boolean): AnswerBlock[] {
    const text = answer.includes('\r') ? answer.replace(/\r\n?/g, '\n') : answer
    if (!text.startsWith(source.slice(0, base))) {
      finished = []
      base = 0
    }
    source = text

    if (isComplete) {
      // A link's address may be defined at the very end.
      if (base > 0 && DEFINITION.test(text)) return keepUnlinked(parseBlocks(text, 0), finished)
      return [...finished, ...parseBlocks(text.slice(base), base)]
    }

    const { text: tail, isOpen } = completeTail(text.slice(base))
    const blocks = parseBlocks(tail, base)
    if (isOpen && blocks.length) blocks[blocks.length - 1]!.isOpen = true
    const all = [...finished, ...blocks]

    // The next block's first line decides whether the one before it has ended.
    let done = blocks.length - 1
    while (done > 0 && !tail.includes('\n', blocks[done]!.key - base)) done--
    if (done > 0) {
      finished = all.slice(0, finished.length + done)
      base = blocks[done]!.key
    }
    return all
  }

  return { read }
}

function parseBlocks(text: string, base: number): AnswerBlock[] {
  const blocks: { start: number; tokens: Token[] }[] = []
  let line = 0
  let offset = 0
  for (const token of transcriptParser.parse(text, {})) {
    if (token.level === 0 && token.nesting >= 0 && token.map) {
      while (line < token.map[0]) {
        offset = text.indexOf('\n', offset) + 1
        line++
      }
      blocks.push({ start: offset, tokens: [] })
    }
    blocks.at(-1)?.tokens.push(token)
  }
  return blocks.map(({ start, tokens }) => ({ key: base + start, tokens, isOpen: false }))
}

/** Only blocks with a bracket can hold a link that found its address late. */
function keepUnlinked(blocks: AnswerBlock[], known: AnswerBlock[]): AnswerBlock[] {
  const knownByKey = new Map(known.map((block) => [block.key, block]))
  return blocks.map((block) => {
    const hasBracket = block.tokens.some(({ content }) => content.includes('['))
    return (!hasBracket && knownByKey.get(block.key)) || block
  })
}
