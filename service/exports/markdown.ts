import { createParser } from '../../app/content/markdown/syntax/parser'
import type { ExportedMessage } from './exportMessages'

export const toMarkdown = (title: string, messages: ExportedMessage[]) =>
  `${[`# ${toPlain(title)}`, ...messages.map(toSection)].join('\n\n---\n\n')}\n`

function toSection({ author, role, content, files }: ExportedMessage, index: number) {
  const text = withOwnFootnotes(closeBlocks(content), index)
  const lines = role === 'USER' ? withLineBreaks(text) : text
  return [`**${toPlain(author)}**`, lines, files.map(toLink).join('\n')].filter(Boolean).join('\n\n')
}

/** Other programs would join the lines of a question, except in code. */
const withLineBreaks = (text: string) =>
  text.replace(/^(`{3,}|~{3,})[\s\S]*?^\1|(?<=\S)[^\S\n]*\n(?=.)/gm, (part) => (part.trim() ? part : '  \n'))

/** In one file, a mark would lead to the first note of its name, which often belongs to an earlier answer. */
function withOwnFootnotes(content: string, index: number) {
  const names = new Set(Array.from(content.matchAll(/^ {0,3}(\[\^[^\]\s]+\]):/gm), ([, name]) => name))
  return content.replace(/\[\^[^\]\s]+\]/g, (name) =>
    index && names.has(name) ? name.replace('^', `^${index}-`) : name,
  )
}

export const toLink = ({ name, url }: ExportedMessage['files'][number]) => `- [${toPlain(name)}](<${url}>)`

/** A title or name as Markdown that shows it as it is, on one line. */
const toPlain = (text: string) => text.replace(/\s+/g, ' ').replace(/[\\`*_[\]<&#~$=^|]/g, '\\$&')

/** Other programs read HTML too, which is text here. */
const reader = createParser({ html: true })

/** An open code block or HTML comment would take in all later messages. */
export function closeBlocks(content: string): string {
  const last = reader.parse(`${content}\n\nend`, {}).at(-1)
  if (last?.type === 'fence') return `${content}\n${last.markup}`
  if (last?.type !== 'html_block') return content
  const lines = content.split(/\r\n?|\n/)
  const taken = lines.splice(last.map![0]).map((line) => line.replace(/^(\s*)</, '$1\\<'))
  return closeBlocks([...lines, ...taken].join('\n'))
}
