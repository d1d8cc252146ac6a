/** The run of equal characters that begins at `at`. */
export function runAt(text: string, at: number): string {
  let end = at
  while (text[end] === text[at]) end++
  return text.slice(at, end)
}

/** The offset after the code span that opens at `at`, or null when it isn't closed. */
export function codeSpanEnd(text: string, at: number): number | null {
  const mark = runAt(text, at)
  for (let next = text.indexOf(mark, at + mark.length); next >= 0; next = text.indexOf(mark, next)) {
    const run = runAt(text, next)
    next += run.length
    if (run.length === mark.length) return next
  }
  return null
}
