/** Trims a message. Keeps the indentation of multi-line text, which may be code. */
export function trimMessage(text: string): string {
  // Text with only invisible characters is empty.
  if (!/[^\s\p{Cf}]/u.test(text)) return ''
  const trimmed = text.trim()
  return trimmed.includes('\n') ? text.trimEnd().replace(/^\s*\n/, '') : trimmed
}
