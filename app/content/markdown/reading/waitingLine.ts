const CONTAINERS = /^(?:[ \t>]|(?:[-*+]|\d{1,9}[.)])(?=[ \t]))*/
const ONLY_MARKERS = /^[\s>|`~$#*+=_:.\dxX)(\\[\]-]+$/
const FENCE = /^(`{3}|~{3})/
const ROW = /^[ \t>]*\|/
/** Perhaps `\begin{align}`. */
const COMMAND = /^\\[a-z]+(?:\{[a-z]*\*?)?$/
const DEFINITION = /^\[[^\]^][^\]]*\]:\s*\S*$/
/** Rows up to this length are shown only when complete, to avoid changing column widths. */
const LONGEST_WHOLE_ROW = 160

/** Omits an ambiguous last line: a lone marker, a fence's first line, a table header. */
export function withoutWaitingLine(tail: string): string {
  const lastLine = lineStart(tail, tail.length)
  const line = tail.slice(lastLine)
  const aboveStart = lineStart(tail, lastLine - 1)
  const isRowAbove = ROW.test(tail.slice(aboveStart, lastLine))
  const isHeadAbove = isRowAbove && !ROW.test(tail.slice(lineStart(tail, aboveStart - 1), aboveStart))
  if (isHeadAbove && /^[\s|:>-]*$/.test(line)) return tail.slice(0, aboveStart)

  const content = line.replace(CONTAINERS, '')
  const isRowWaiting = ROW.test(line) && (!isRowAbove || line.length < LONGEST_WHOLE_ROW)
  const waits =
    isRowWaiting ||
    ONLY_MARKERS.test(line) ||
    FENCE.test(content) ||
    DEFINITION.test(content) ||
    COMMAND.test(content)
  return waits ? tail.slice(0, lastLine) : tail
}

const lineStart = (text: string, before: number) => (before > 0 ? text.lastIndexOf('\n', before - 1) + 1 : 0)
