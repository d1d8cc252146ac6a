import { readFileSync } from 'node:fs'

export interface SampleChat {
  title: string
  turns: { question: string; answer: string }[]
}

/** Headings are titles, headings below them are questions, and what follows answers them. */
export function readChats(name: string): SampleChat[] {
  return sectionsOf(readText(`chats/${name}.md`), '# ').map(({ title, body }) => ({
    title,
    turns: sectionsOf(body, '## ').map((turn) => ({ question: turn.title, answer: turn.body })),
  }))
}

export const readText = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8')

/** Cuts a text at the lines that begin with a mark, except inside code. */
export function sectionsOf(text: string, mark: string) {
  const sections: { title: string; body: string }[] = []
  let inCode = false
  for (const line of text.split('\n')) {
    if (line.startsWith('```')) inCode = !inCode
    if (!inCode && line.startsWith(mark)) sections.push({ title: line.slice(mark.length), body: '' })
    else if (sections.length > 0) sections.at(-1)!.body += `${line}\n`
  }
  return sections.map(({ title, body }) => ({ title: title.trim(), body: body.trim() }))
}
