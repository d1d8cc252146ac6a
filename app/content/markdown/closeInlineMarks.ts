/** The address of a link whose own address hasn't arrived in full. */
export const PENDING_ADDRESS = 'pending:'

/** A bracket or dollar sign left alone for this long is plain text. */
const LONGEST_WAIT = 160
/** Keeps the search for a bracket's end short in a text full of brackets. */
const LONGEST_LINK = 4000

interface OpenMark {
  at: number
  mark: string
}

/** Closes what is open at the end of a paragraph, and leaves out what can't be told yet. */
export function closeInlineMarks(paragraph: string): string {
  const text = paragraph.replace(/(?:[*_~=^`\\$]+|(?<!\S)!|<(?:br?\s*\/?)?)$/i, '')
  const open: OpenMark[] = []
  const special = /[\\`$![*_~=^]/g
  let at = 0

  const finish = (end: number, completion = '') => {
    let shown = text.slice(0, end)
    if (!completion) {
      shown = shown.trimEnd()
      while (open.length && open.at(-1)!.at + open.at(-1)!.mark.length >= shown.length) {
        shown = shown.slice(0, open.pop()!.at).trimEnd()
      }
    }
    return (
      shown +
      completion +
      open
        .map(({ mark }) => mark)
        .reverse()
        .join('')
    )
  }

  for (;;) {
    special.lastIndex = at
    const match = special.exec(text)
    if (!match) return open.length ? finish(text.length) : text
    at = match.index
    const char = match[0]
    const isWaiting = text.length - at < LONGEST_WAIT

    if (char === '\\') {
      const end = text[at + 1] === '(' ? text.indexOf('\\)', at + 2) : at
      if (end < 0) return finish(at)
      at = end + 2
    } else if (char === '`') {
      const mark = runAt(text, at)
      const end = closingRun(text, mark, at + mark.length)
      if (end < 0) return finish(text.length, mark)
      at = end + mark.length
    } else if (char === '$') {
      const end = text.indexOf('$', at + 1)
      if (end < 0 && isWaiting && /[^\s\d$]/.test(text[at + 1] ?? ' ')) return finish(at)
      const isFormula =
        end > at + 1 && !/\s/.test(text[at + 1]! + text[end - 1]!) && !/\d/.test(text[end + 1] ?? '')
      at = isFormula ? end + 1 : at + 1
    } else if (char === '!') {
      at += text[at + 1] === '[' && linkAt(text, at + 1).state === 'unknown' && isWaiting ? 0 : 1
      if (text[at] === '!') return finish(at)
    } else if (char === '[') {
      const link = linkAt(text, at)
      if (link.state === 'unknown' && isWaiting) return finish(at)
      if (link.state === 'pending') return finish(at, `${text.slice(at, link.end)}(${PENDING_ADDRESS})`)
      at = link.end ?? at + 1
    } else if (char === '^' || (char === '~' && text[at + 1] !== '~')) {
      const word = /^.[^\s~^]+/.exec(text.slice(at))?.[0] ?? char
      if (at + word.length === text.length && isWaiting) return finish(at)
      at += text[at + word.length] === char ? word.length + 1 : 1
    } else {
      const mark = runAt(text, at)
      if (char === '*' || char === '_' || mark.length === 2) followEmphasis(open, text, at, mark)
      at += mark.length
    }
  }
}

type Link = { state: 'none' | 'unknown'; end?: undefined } | { state: 'pending' | 'whole'; end: number }

function linkAt(text: string, at: number): Link {
  const bracket = closingBracket(text, at, '[', ']')
  if (bracket < 0) return { state: 'unknown' }
  const next = text[bracket + 1]
  if (next === undefined) return { state: 'unknown' }
  if (next !== '(') return { state: 'whole', end: bracket + 1 }
  const end = closingBracket(text, bracket + 1, '(', ')')
  if (end >= 0) return { state: 'whole', end: end + 1 }
  const isAddress = /^\(\s*\S*(\s+(["'(][\s\S]*)?)?$/.test(text.slice(bracket + 1))
  return isAddress ? { state: 'pending', end: bracket + 1 } : { state: 'none' }
}

function closingBracket(text: string, from: number, opener: string, closer: string): number {
  let depth = 0
  const end = Math.min(text.length, from + LONGEST_LINK)
  for (let at = from; at < end; at++) {
    if (text[at] === '\\') at++
    else if (text[at] === opener) depth++
    else if (text[at] === closer && --depth === 0) return at
  }
  return -1
}

/** Opens and closes emphasis by the parser's own rule about the characters on both sides. */
function followEmphasis(open: OpenMark[], text: string, at: number, mark: string) {
  const before = sideOf(text[at - 1])
  const after = sideOf(text[at + mark.length])
  const leansRight = after !== 'space' && (after === 'letter' || before !== 'letter')
  const leansLeft = before !== 'space' && (before === 'letter' || after !== 'letter')
  const isWordMark = mark[0] === '_'
  const isApart = mark[0] !== '=' || before !== 'letter' || after !== 'letter'
  const canOpen = isApart && leansRight && (!isWordMark || !leansLeft || before === 'sign')
  const canClose = isApart && leansLeft && (!isWordMark || !leansRight || after === 'sign')

  let left = mark.length
  while (canClose && left > 0) {
    const index = open.findLastIndex((entry) => entry.mark[0] === mark[0])
    if (index < 0) break
    const opener = open[index]!
    const closed = Math.min(left, opener.mark.length)
    left -= closed
    open.length = index
    if (closed < opener.mark.length) open.push({ at: opener.at, mark: opener.mark.slice(closed) })
  }
  if (canOpen && left > 0) open.push({ at, mark: mark.slice(0, left) })
}

function sideOf(char: string | undefined): 'space' | 'sign' | 'letter' {
  if (!char || /\s/.test(char)) return 'space'
  return /[\p{P}\p{S}]/u.test(char) ? 'sign' : 'letter'
}

function runAt(text: string, at: number): string {
  let end = at
  while (text[end] === text[at]) end++
  return text.slice(at, end)
}

function closingRun(text: string, mark: string, from: number): number {
  for (let at = text.indexOf(mark, from); at >= 0; at = text.indexOf(mark, at)) {
    const run = runAt(text, at)
    if (run.length === mark.length) return at
    at += run.length
  }
  return -1
}
