import type { ExportedMessage } from './exportMessages'

export const toMarkdown = (title: string, messages: ExportedMessage[]) =>
  `${[`# ${title}`, ...messages.map(toSection)].join('\n\n---\n\n')}\n`

const toSection = ({ author, content, files }: ExportedMessage) =>
  [`**${author}**`, content, files.map(toLink).join('\n')].filter(Boolean).join('\n\n')

const toLink = ({ name, url }: ExportedMessage['files'][number]) =>
  `- [${name.replace(/[[\]\\]/g, '\\$&')}](<${url}>)`
