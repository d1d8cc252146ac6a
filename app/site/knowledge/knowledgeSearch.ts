import { buildSearchExcerpt, type SearchExcerpt } from '@/foundation/search/searchExcerpt'
import type { KnowledgeArticleText } from './articles'

interface Searchable extends KnowledgeArticleText {
  plainBody: string
}

interface IndexEntry<Article> {
  article: Article
  strong: string
  weak: string
}

interface KnowledgeSearchResult<Article> {
  article: Article
  /** 0: title, summary and keywords hold every term. 1: the body was needed. */
  rank: 0 | 1
  excerpt?: SearchExcerpt
}

const collapseWhitespace = (text: string) => text.replace(/\s+/g, ' ').trim()

export function markdownToPlainText(markdown: string): string {
  return collapseWhitespace(
    markdown
      .replace(/```[\s\S]*?```/g, ' ')
      .replace(/`[^`]*`/g, ' ')
      .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
      .replace(/^ {0,3}[>#\-*+|]+\s*/gm, ' ')
      .replace(/[*_~]/g, ' '),
  )
}

/** Folds accents, Arabic vowel marks, the tatweel, letter variants and digit forms. */
export function normalizeKnowledgeText(text: string): string {
  return collapseWhitespace(
    text
      .normalize('NFKD')
      .replace(/[\u0300-\u036f]|[\u064b-\u065f]|\u0670|[\u06d6-\u06ed]|\u0640/g, '')
      .replaceAll('\u0671', '\u0627')
      .replaceAll('\u0649', '\u064a')
      .replaceAll('\u0629', '\u0647')
      // Both ranges of digits begin at a multiple of 16.
      .replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16))
      .toLowerCase(),
  )
}

export function buildKnowledgeIndex<Article extends Searchable>(articles: Article[]): IndexEntry<Article>[] {
  return articles.map((article) => ({
    article,
    strong: normalizeKnowledgeText([article.title, article.summary, ...article.keywords].join(' ')),
    weak: normalizeKnowledgeText(article.plainBody),
  }))
}

export function rankKnowledgeResults<Article extends Searchable>(
  index: IndexEntry<Article>[],
  query: string,
) {
  const terms = normalizeKnowledgeText(query).split(' ').filter(Boolean)
  return index
    .filter(({ strong, weak }) => terms.every((term) => strong.includes(term) || weak.includes(term)))
    .map(({ article, strong }): KnowledgeSearchResult<Article> => {
      if (terms.every((term) => strong.includes(term))) return { article, rank: 0 }
      return { article, rank: 1, excerpt: buildSearchExcerpt(article.plainBody, query) }
    })
    .sort((a, b) => a.rank - b.rank)
}
