/** Without the blank lines around it. A text of several lines keeps the first one's indentation: it may be code. */
export function trimMessage(text: string): string {
  // A half-space or a direction mark alone shows nothing.
  if (!/[^\s\p{Cf}]/u.test(text)) return ''
  const trimmed = text.trim()
  return trimmed.includes('\n') ? text.trimEnd().replace(/^\s*\n/, '') : trimmed
}
