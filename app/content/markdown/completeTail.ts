import { closeInlineMarks } from './closeInlineMarks'

export interface CompletedTail {
  text: string
  /** The last block is code or a formula whose end hasn't come yet. */
  isOpen: boolean
}

const CONTAINERS = /^[ \t]*(?:(?:>|(?:[-*+]|\d{1,9}[.)])(?=[ \t]))[ \t]*)*/
const BLOCK_START = /^[ \t]*(?:(?:>|[-*+][ \t]|\d{1,9}[.)][ \t]|#{1,6}[ \t])[ \t]*)+/
const ONLY_MARKERS = /^[\s>|`~$#*+=_:.\dxX)(\\[\]-]+$/
const FENCE = /^(`{3,}|~{3,})/
const ROW = /^[ \t>]*\|/
/** Up to here a table's row comes as a whole: its columns would change their widths with every letter. */
const LONGEST_WHOLE_ROW = 160
const QUOTE = /^[ \t]*>[ \t>]*$/
const WHOLE_FORMULA = /^[ \t>]*(\$\$.+\$\$|\\\[.+\\\])\s*$/
const BLOCK_END = /^[ \t>]*(`{3}|~{3}|\||\$\$|\\\])|(\$\$|\\\])\s*$/

/**
 * Turns the unfinished end of an answer into what it is about to become: open marks are closed, and what
 * can't be told yet (`**`, `| a |`, `[lin`) waits, so that nothing on screen has to change back.
 */
export function completeTail(tail: string): CompletedTail {
  const lastLine = tail.lastIndexOf('\n') + 1
  const closer = openBlock(tail, lastLine)
  if (closer) return { text: completeOpenBlock(tail, closer), isOpen: true }

  const end = waitingFrom(tail, lastLine)
  const text = tail.slice(0, end)
  if (/(\$\$|\\\])\s*$/.test(text)) return { text, isOpen: false }
  const start = paragraphStart(text)
  const inline = closeInlineMarks(text.slice(start))
  if (inline.trim()) return { text: text.slice(0, start) + inline, isOpen: false }
  const startOfLine = lineStart(text, start)
  // Between two cells a row stays.
  const hasCells = /^[ \t>]*\|.*[^\s|]/.test(text.slice(startOfLine, start))
  return { text: text.slice(0, hasCells ? start : startOfLine), isOpen: false }
}

/** What would close the code or formula in which the text ends. */
function openBlock(tail: string, lastLine: number): string | null {
  let closer: string | null = null
  let from = 0
  while (from <= lastLine && from < tail.length) {
    const newline = tail.indexOf('\n', from)
    const isComplete = newline >= 0
    const line = tail.slice(from, isComplete ? newline : undefined)
    if (closer) {
      if (isComplete && closes(line, closer)) closer = null
    } else {
      closer = opens(line.replace(CONTAINERS, ''), isComplete)
    }
    from = isComplete ? newline + 1 : tail.length
  }
  return closer
}

function opens(line: string, isComplete: boolean): string | null {
  const fence = FENCE.exec(line)?.[1]
  if (fence) return isComplete && !(fence[0] === '`' && line.slice(fence.length).includes('`')) ? fence : null
  const body = line.trimEnd()
  if (body.startsWith('$$') && !(body.length >= 4 && body.endsWith('$$'))) return '$$'
  if (body.startsWith('\\[') && !body.endsWith('\\]')) return '\\]'
  return null
}

function closes(line: string, closer: string): boolean {
  const body = line.trimEnd()
  if (closer === '$$' || closer === '\\]') return body.endsWith(closer)
  const mark = body.replace(/^[ \t>]*/, '')
  return mark.length >= closer.length && mark === closer[0]!.repeat(mark.length)
}

function completeOpenBlock(tail: string, closer: string): string {
  if (closer === '$$') return tail.replace(/([^$])\$$/, '$1')
  if (closer === '\\]') return `${tail.replace(/\\$/, '')}\\]`
  const halfCloser = closer[0] === '`' ? /(\n[ \t>]*)`+$/ : /(\n[ \t>]*)~+$/
  return tail.replace(halfCloser, '$1')
}

/** Where the part begins that can't be shown yet: a lone marker, a fence's first line, a table's head. */
function waitingFrom(tail: string, lastLine: number): number {
  const line = tail.slice(lastLine)
  const [beforeLast, last] = previousLines(tail, lastLine)
  if (ROW.test(line) && !ROW.test(last)) return lastLine
  if (ROW.test(last) && !ROW.test(beforeLast) && /^[\s|:>-]*$/.test(line)) return lastLine - last.length - 1
  if (ROW.test(line) && line.length < LONGEST_WHOLE_ROW) return lastLine
  if (WHOLE_FORMULA.test(line)) return tail.length
  if (ONLY_MARKERS.test(line) || FENCE.test(line.replace(CONTAINERS, ''))) return lastLine
  if (/^[ \t]*\[[^\]^][^\]]*\]:/.test(line)) return lastLine
  return tail.length
}

function previousLines(text: string, lastLine: number): [string, string] {
  const start = lineStart(text, lastLine - 1)
  return [
    text.slice(lineStart(text, start - 1), Math.max(start - 1, 0)),
    text.slice(start, Math.max(lastLine - 1, 0)),
  ]
}

/** Marks can span the lines of a paragraph, but neither blocks nor table cells. */
function paragraphStart(text: string): number {
  let start = lineStart(text, text.length)
  if (ROW.test(text.slice(start))) return text.lastIndexOf('|') + 1
  for (;;) {
    const newline = text.indexOf('\n', start)
    const marker = BLOCK_START.exec(text.slice(start, newline < 0 ? undefined : newline))?.[0] ?? ''
    const aboveStart = lineStart(text, start - 1)
    const above = text.slice(aboveStart, Math.max(start - 1, 0))
    const continuesQuote =
      QUOTE.test(marker) && QUOTE.test(above.slice(0, marker.length)) && above.length > marker.length
    if ((marker && !continuesQuote) || !above.trim() || BLOCK_END.test(above)) return start + marker.length
    start = aboveStart
  }
}

const lineStart = (text: string, before: number) => (before > 0 ? text.lastIndexOf('\n', before - 1) + 1 : 0)
