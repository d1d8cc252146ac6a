/** In display order. Apart from the articles, so that routes and links don't download their texts. */
export const KNOWLEDGE_ARTICLE_IDS = ['context-compaction'] as const

export type KnowledgeArticleId = (typeof KNOWLEDGE_ARTICLE_IDS)[number]

export const KNOWLEDGE_TAB_ID = 'knowledge'

export const isKnowledgeArticleId = (value: unknown): value is KnowledgeArticleId =>
  KNOWLEDGE_ARTICLE_IDS.includes(value as KnowledgeArticleId)

export const knowledgePath = (id?: string) => (id ? `/knowledge/${id}` : '/knowledge')
