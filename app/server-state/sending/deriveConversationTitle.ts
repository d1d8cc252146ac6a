const TITLE_LENGTH = 60

/** The first line, cut at a word. */
export function deriveConversationTitle(content: string, fallback: string): string {
  const line =
    content
      .split('\n')
      .find((text) => text.trim())
      ?.trim()
      .replace(/\s+/g, ' ') ?? ''
  if (line.length <= TITLE_LENGTH) return line || fallback
  const cut = line.slice(0, TITLE_LENGTH)
  return `${cut.slice(0, cut.lastIndexOf(' ') > TITLE_LENGTH / 2 ? cut.lastIndexOf(' ') : undefined).trimEnd()}…`
}
