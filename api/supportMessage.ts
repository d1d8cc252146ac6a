const DIAGNOSTICS = /\n\n--- Diagnostics \(after (\d+) characters\) ---\n/g

/**
 * Appends diagnostics to a ticket's first message. The divider contains the text's length, so that user
 * text can't imitate it.
 */
export const withDiagnostics = (text: string, lines: string[]) =>
  `${text}\n\n--- Diagnostics (after ${text.length} characters) ---\n${lines.join('\n')}`

/** What the person wrote. A message without diagnostics comes back unchanged. */
export function withoutDiagnostics(body: string) {
  const divider = [...body.matchAll(DIAGNOSTICS)].at(-1)
  return divider && Number(divider[1]) === divider.index ? body.slice(0, divider.index) : body
}
