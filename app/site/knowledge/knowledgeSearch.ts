import { foldSearchText } from '@/foundation/search/foldSearchText'
import { createTextSearch } from '@/foundation/search/searchPattern'
import type { KnowledgeArticleText } from './articles'

interface Searchable extends KnowledgeArticleText {
  plainBody: string
}

export function markdownToPlainText(markdown: string): string {
  return markdown
    .replace(/```[\s\S]*?```/g, ' ')
    .replace(/`[^`]*`/g, ' ')
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^ {0,3}[>#\-*+|]+\s*/gm, ' ')
    .replace(/[*_~]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
}

/** Returns articles that contain every word of the query. Matches in the body come last. */
export function rankKnowledgeResults<Article extends Searchable>(articles: Article[], query: string) {
  const words = foldSearchText(query).split(' ').map(createTextSearch)
  const rankOf = ({ title, summary, keywords, plainBody }: Article) => {
    const head = [title, summary, ...keywords]
    return [head, [...head, plainBody]].findIndex((texts) => words.every((isIn) => isIn(...texts)))
  }
  return articles
    .map((article) => ({ article, rank: rankOf(article) }))
    .filter(({ rank }) => rank >= 0)
    .sort((a, b) => a.rank - b.rank)
}
