import type { ExportedMessage } from './exportMessages'

export const toMarkdown = (title: string, messages: ExportedMessage[]) =>
  `${[`# ${title}`, ...messages.map(({ author, content }) => `**${author}**\n\n${content}`)].join(
    '\n\n---\n\n',
  )}\n`
