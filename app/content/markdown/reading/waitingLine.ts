const CONTAINERS = /^(?:[ \t>]|(?:[-*+]|\d{1,9}[.)])(?=[ \t]))*/
const ONLY_MARKERS = /^[\s>|`~$#*+=_:.\dxX)(\\[\]-]+$/
const FENCE = /^(`{3}|~{3})/
const ROW = /^[ \t>]*\|/
const DEFINITION = /^\[[^\]^][^\]]*\]:\s*\S*$/
/** Up to here a table's row comes as a whole: its columns would change their widths with every letter. */
const LONGEST_WHOLE_ROW = 160

/** Leaves out the end of a growing text that can't be told yet: a lone marker, a fence's first line, a table's head. */
export function withoutWaitingLine(tail: string): string {
  const lastLine = lineStart(tail, tail.length)
  const line = tail.slice(lastLine)
  const aboveStart = lineStart(tail, lastLine - 1)
  const isRowAbove = ROW.test(tail.slice(aboveStart, lastLine))
  const isHeadAbove = isRowAbove && !ROW.test(tail.slice(lineStart(tail, aboveStart - 1), aboveStart))
  if (isHeadAbove && /^[\s|:>-]*$/.test(line)) return tail.slice(0, aboveStart)

  const content = line.replace(CONTAINERS, '')
  const isRowWaiting = ROW.test(line) && (!isRowAbove || line.length < LONGEST_WHOLE_ROW)
  const waits = isRowWaiting || ONLY_MARKERS.test(line) || FENCE.test(content) || DEFINITION.test(content)
  return waits ? tail.slice(0, lastLine) : tail
}

const lineStart = (text: string, before: number) => (before > 0 ? text.lastIndexOf('\n', before - 1) + 1 : 0)
