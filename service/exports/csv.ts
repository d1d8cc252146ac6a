import type { ExportedMessage } from './exportMessages'

export function toCsv(_title: string, messages: ExportedMessage[]) {
  const rows = messages.map(({ createdAt, role, author, content, files }) => [
    createdAt,
    role,
    author,
    content,
    files.map(({ name, url }) => `${name} ${url}`).join('\n'),
  ])
  // The mark at the front tells spreadsheets that this is not their old local encoding.
  return `\uFEFF${[['time', 'role', 'author', 'text', 'files'], ...rows].map(toRow).join('\r\n')}\r\n`
}

const toRow = (cells: string[]) => cells.map((cell) => `"${harmless(cell).replaceAll('"', '""')}"`).join(',')

/** Spreadsheets would run a cell that begins like a formula. */
const harmless = (text: string) => (/^[=+\-@\t\r]/.test(text) ? `'${text}` : text)
