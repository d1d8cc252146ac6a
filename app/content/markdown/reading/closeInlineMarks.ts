import { ADDRESS_START, addressAt } from '../syntax/bareAddresses'
import { codeSpanEnd, runAt } from '../syntax/codeSpan'
import { emphasisSides } from '../syntax/emphasisSides'
import { formulaAt } from '../syntax/formulaAt'

/** Placeholder for a URL that is still incomplete. */
export const PENDING_ADDRESS = 'pending:'

/** After this many characters, an unclosed bracket or dollar sign is plain text. */
const LONGEST_WAIT = 160
const MOST_OPEN_MARKS = 50
const SPECIAL = new RegExp(String.raw`[\\\x60$![*_~=^]|${ADDRESS_START}`, 'giu')
/** What may be the beginning of a mark, a picture or a tag. */
const UNDECIDED_END = /(?:[*_~=^`\\$]{1,12}|(?<!\S)!|<(?:br?\s?\/?)?|<(?:ht?t?p?|https?[^<>\n]{0,160}))$/i
const GROWING_SCRIPT = /^[~^][a-z\d]{1,12}$/i

interface OpenMark {
  at: number
  mark: string
}

/** Closes open marks at the end of a streaming paragraph, and omits ambiguous characters. */
export function closeInlineMarks(paragraph: string): string {
  const ending = paragraph.slice(-200)
  const text = paragraph.slice(0, paragraph.length - (UNDECIDED_END.exec(ending)?.[0].length ?? 0))
  const closers = pairBrackets(text)
  const open: OpenMark[] = []
  let at = 0

  const finish = (end: number, completion = '') => {
    let shown = text.slice(0, end)
    if (!completion) {
      shown = shown.trimEnd()
      while (open.length && open.at(-1)!.at + open.at(-1)!.mark.length >= shown.length) {
        shown = shown.slice(0, open.pop()!.at).trimEnd()
      }
    }
    return shown + completion + open.reduceRight((marks, { mark }) => marks + mark, '')
  }

  for (;;) {
    SPECIAL.lastIndex = at
    const match = SPECIAL.exec(text)
    if (!match) return open.length ? finish(text.length) : text
    at = match.index
    const char = match[0]
    const isWaiting = text.length - at < LONGEST_WAIT

    if (char.length > 1) {
      at = addressAt(text, at)?.end ?? at + 1
    } else if (char === '\\' || char === '$') {
      const formula = formulaAt(text, at)
      if (formula === 'unclosed' && (isWaiting || text.includes('\\', at))) return finish(at)
      if (formula && formula !== 'unclosed') at = formula.end
      else at += char === '$' ? runAt(text, at).length : 2
    } else if (char === '`') {
      const end = codeSpanEnd(text, at)
      if (end === null) return finish(text.length, runAt(text, at))
      at = end
    } else if (char === '!') {
      if (isWaiting && text[at + 1] === '[' && linkAt(text, at + 1, closers).state === 'unknown')
        return finish(at)
      at++
    } else if (char === '[') {
      const link = linkAt(text, at, closers)
      if (link.state === 'unknown' && isWaiting) return finish(at)
      if (link.state === 'pending') return finish(at, `${text.slice(at, link.end)}(${PENDING_ADDRESS})`)
      at = link.end ?? at + 1
    } else if (char === '^' || (char === '~' && text[at + 1] !== '~')) {
      if (isWaiting && GROWING_SCRIPT.test(text.slice(at))) return finish(at)
      at += /^([~^])[a-z\d]+\1/i.exec(text.slice(at, at + 14))?.[0].length ?? 1
    } else {
      const mark = runAt(text, at)
      if (char === '*' || char === '_' || mark.length === 2) followEmphasis(open, text, at, mark)
      at += mark.length
    }
  }
}

type Link = { state: 'none' | 'unknown'; end?: undefined } | { state: 'pending' | 'whole'; end: number }

function linkAt(text: string, at: number, closers: Map<number, number>): Link {
  const bracket = closers.get(at)
  if (bracket === undefined || bracket === text.length - 1) return { state: 'unknown' }
  if (text[bracket + 1] !== '(') return { state: 'whole', end: bracket + 1 }
  const end = closers.get(bracket + 1)
  if (end !== undefined) return { state: 'whole', end: end + 1 }
  const isAddress = /^\( ?(<[^>]*>?|\S*)(\s+(["'(][\s\S]*)?)?$/.test(text.slice(bracket + 1))
  return isAddress ? { state: 'pending', end: bracket + 1 } : { state: 'none' }
}

/** For the offset of each `[` and `(` that is closed, the offset of its closer. */
function pairBrackets(text: string): Map<number, number> {
  const closers = new Map<number, number>()
  const square: number[] = []
  const round: number[] = []
  for (const { 0: sign, index } of text.matchAll(/\\.|[[\]()]/g)) {
    if (sign.length > 1) continue
    const opened = sign === '[' || sign === ']' ? square : round
    if (sign === '[' || sign === '(') opened.push(index)
    else if (opened.length) closers.set(opened.pop()!, index)
  }
  return closers
}

/** Tracks emphasis with CommonMark's flanking rules. */
function followEmphasis(open: OpenMark[], text: string, at: number, mark: string) {
  const isComparison = mark[0] === '=' && /^\w==\w$/.test(text.slice(at - 1, at + 3))
  if (isComparison) return
  const { canOpen, canClose } = emphasisSides(text, at, mark.length, mark[0] !== '_')

  let left = mark.length
  while (canClose && left > 0) {
    const index = open.findLastIndex((entry) => entry.mark[0] === mark[0])
    // A run that can do both doesn't close one that makes three with it: `**太字*斜体*です**`.
    if (index < 0 || (canOpen && mark.length + open[index]!.mark.length === 3)) break
    const opener = open[index]!
    const closed = Math.min(left, opener.mark.length)
    left -= closed
    open.length = index
    if (closed < opener.mark.length) open.push({ at: opener.at, mark: opener.mark.slice(closed) })
  }
  if (canOpen && left > 0 && open.length < MOST_OPEN_MARKS) open.push({ at, mark: mark.slice(0, left) })
}
