import type { ExportedMessage } from './exportMessages'

export function toCsv(_title: string, messages: ExportedMessage[]) {
  const rows = messages.map(({ createdAt, role, author, content, files }) => [
    createdAt,
    role,
    author,
    content,
    files.map(({ name, url }) => `${name} ${url}`).join('\n'),
  ])
  // A byte order mark, so that spreadsheets detect UTF-8.
  return `\uFEFF${[['time', 'role', 'author', 'text', 'files'], ...rows].map(toRow).join('\r\n')}\r\n`
}

const toRow = (cells: string[]) => cells.map((cell) => `"${harmless(cell).replaceAll('"', '""')}"`).join(',')

/** Prevents formula injection in spreadsheets. Some read full-width signs too. */
const harmless = (text: string) => (/^[=+\-@＝＋－＠\t\r]/.test(text) ? `'${text}` : text)
