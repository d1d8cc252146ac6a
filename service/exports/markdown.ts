import { answerParser } from './answerMarkdown'
import type { ExportedMessage } from './exportMessages'

export const toMarkdown = (title: string, messages: ExportedMessage[]) =>
  `${[`# ${toPlain(title)}`, ...messages.map(toSection)].join('\n\n---\n\n')}\n`

const toSection = ({ author, content, files }: ExportedMessage) =>
  [`**${toPlain(author)}**`, closeCode(content), files.map(toLink).join('\n')].filter(Boolean).join('\n\n')

export const toLink = ({ name, url }: ExportedMessage['files'][number]) => `- [${toPlain(name)}](<${url}>)`

/** A title or name as Markdown that shows it as it is, on one line. */
const toPlain = (text: string) => text.replace(/\s+/g, ' ').replace(/[\\`*_[\]<&#~$=^|]/g, '\\$&')

/** An open code block would take in all later messages. */
export function closeCode(content: string) {
  const last = answerParser.parse(`${content}\n\nend`, {}).at(-1)
  return last?.type === 'fence' ? `${content}\n${last.markup}` : content
}
