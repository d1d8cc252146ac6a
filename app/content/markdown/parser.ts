import { tex } from '@mdit/plugin-tex'
import MarkdownIt from 'markdown-it'
import { footnotes } from './footnotes'
import { inlineMarks } from './inlineMarks'
import { lineBreakTags } from './lineBreakTags'
import { taskItems } from './taskItems'

/** The Markdown that answers are written in. Unsafe addresses are dropped where links are drawn. */
export function createParser(options: { html: boolean }): MarkdownIt {
  const parser = new MarkdownIt({ ...options, breaks: true, linkify: true })
  // Bare names such as `main.py` are files here, not hosts.
  parser.linkify.set({ fuzzyLink: false })
  parser.linkify.add('www.', {
    validate: (text, position) =>
      text.slice(position).match(/^[\w-]+\.[^\s<]*[^\s<.,;:!?'")\]]/)?.[0].length ?? 0,
    normalize: (match) => {
      match.url = `http://${match.url}`
    },
  })
  parser.validateLink = () => true
  parser.normalizeLink = (address) => address
  return parser.use(inlineMarks).use(footnotes).use(taskItems)
}

export const transcriptParser = createParser({ html: false })
  .use(lineBreakTags)
  .use(tex, {
    delimiters: 'all',
    render: () => '',
  })
