import MarkdownIt from 'markdown-it'
import { bareAddresses } from './bareAddresses'
import { depthLimit } from './depthLimit'
import { emphasisInAllScripts } from './emphasisSides'
import { footnotes } from './footnotes'
import { inlineMarks } from './inlineMarks'
import { linkDefinitions } from './linkDefinitions'
import { tableCells } from './tableCells'
import { taskItems } from './taskItems'

/** The Markdown that models write. Unsafe addresses are dropped where links are drawn. */
export function createParser(options: { html: boolean }): MarkdownIt {
  const parser = new MarkdownIt({ ...options, breaks: true })
  parser.validateLink = () => true
  parser.normalizeLink = parser.normalizeLinkText = (address) => address
  return parser
    .use(emphasisInAllScripts)
    .use(inlineMarks)
    .use(bareAddresses)
    .use(linkDefinitions)
    .use(footnotes)
    .use(tableCells)
    .use(taskItems)
    .use(depthLimit)
}
