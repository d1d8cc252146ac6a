/*
 * Joins an answer with its evidence into one Markdown text. Opinions and sources are gathered from
 * the content parts first, then put around the answer in reading order, and sections that are
 * empty leave no heading behind.
 */
import type { AssistantMessage } from '../../api/records'
import { linkTarget } from '../../app/content/markdown/linkTarget'
import { parseWebSearchResults } from '../../app/content/tools/toolResults'
import { appText } from '../appTexts'
import { modelTitle } from '../models'
import { closeBlocks, toLink } from './markdown'

/** The Markdown of an answer with what it rests on: a Council's answers before it, its sources after it. */
export function withEvidence({ content, contentParts }: AssistantMessage, locale: string): string {
  const heading = (key: string) => `## ${appText(key, locale)}`
  const opinions = contentParts
    .filter((part) => part.type === 'council-response')
    .map(({ modelName, text }) => `### ${modelTitle(modelName, locale)}\n\n${closeBlocks(text)}`)
  // Keyed by address, so a source found twice is listed once, at its first place but with its
  // latest title.
  const sources = new Map<string, string>()
  for (const part of contentParts) {
    const found =
      part.type === 'agentic-research-source'
        ? [part]
        : part.type === 'tool-result' && parseWebSearchResults(part.output)
    for (const { title, url } of found || []) {
      const address = linkTarget(url)
      // Results whose address isn't accepted as a link are left out.
      if (address) sources.set(address, title || url)
    }
  }
  return [
    ...(opinions.length ? [heading('council-stage-responses'), ...opinions, heading('council-verdict')] : []),
    sources.size ? closeBlocks(content) : content,
    ...(sources.size
      ? [heading('sources'), [...sources].map(([url, name]) => toLink({ name, url })).join('\n')]
      : []),
  ]
    .filter(Boolean)
    .join('\n\n')
}
