const DIAGNOSTICS = /\n\n--- Diagnostics \(after (\d+) characters\) ---\n/g

/**
 * A ticket's first message: the person's text, then lines for the staff.
 * The divider states the text's length, so a text that imitates it is not cut.
 */
export const withDiagnostics = (text: string, lines: string[]) =>
  `${text}\n\n--- Diagnostics (after ${text.length} characters) ---\n${lines.join('\n')}`

/** What the person wrote. A message without diagnostics comes back unchanged. */
export function withoutDiagnostics(body: string) {
  const divider = [...body.matchAll(DIAGNOSTICS)].at(-1)
  return divider && Number(divider[1]) === divider.index ? body.slice(0, divider.index) : body
}
