import { foldSearchText } from '../app/foundation/search/foldSearchText'
import type { Store } from './store'

interface SearchedEntry {
  id: string
  title: string
  content: string
}

const WORD = /[\p{L}\p{M}\p{N}]{2,}/gu
const SNIPPET_LENGTH = 160
const SNIPPET_LEAD = 40

/** Entries with words that begin like those of the query, the closest first. */
export function searchEntries(store: Store, brainId: string, query: string, limit: number) {
  const terms = [...new Set(wordsOf(query))]
  return store
    .all<SearchedEntry>(
      'SELECT id, title, content FROM brain_entries WHERE brainId = ? AND archived = 0',
      brainId,
    )
    .map((entry) => ({ entry, similarity: similarity(terms, entry) }))
    .filter((hit) => hit.similarity > 0)
    .sort((one, other) => other.similarity - one.similarity)
    .slice(0, limit)
    .map((hit) => ({ ...hit, snippet: snippetOf(hit.entry.content, terms) }))
}

function similarity(terms: string[], { title, content }: SearchedEntry) {
  const inTitle = wordsOf(title)
  const inContent = wordsOf(content)
  let score = 0
  for (const term of terms) {
    const matches = (word: string) => word.startsWith(term)
    if (inTitle.some(matches)) score += 1
    else if (inContent.some(matches)) score += 0.6
  }
  return Math.round((score / Math.max(terms.length, 1)) * 100) / 100
}

/** Plain text that starts a few words before the first match. */
function snippetOf(content: string, terms: string[]) {
  const text = content
    .replace(/^(?:#+|>|-|\d+\.) |-{3,}|[*`|]/gm, '')
    .replace(/\s+/g, ' ')
    .trim()
  const match = [...text.matchAll(WORD)].find(([word]) =>
    terms.some((term) => foldSearchText(word).startsWith(term)),
  )
  if (!match || match.index <= SNIPPET_LEAD) return text.slice(0, SNIPPET_LENGTH)
  const start = Math.min(text.indexOf(' ', match.index - SNIPPET_LEAD) + 1 || match.index, match.index)
  return `…${text.slice(start, start + SNIPPET_LENGTH)}`
}

const wordsOf = (text: string) => foldSearchText(text).match(WORD) ?? []
