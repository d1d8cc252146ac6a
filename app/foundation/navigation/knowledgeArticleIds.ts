/** In display order. In a file of their own, so that routes and links don't load the articles. */
export const KNOWLEDGE_ARTICLE_IDS = ['context-compaction'] as const

export type KnowledgeArticleId = (typeof KNOWLEDGE_ARTICLE_IDS)[number]

export const KNOWLEDGE_TAB_ID = 'knowledge'

export const isKnowledgeArticleId = (value: unknown): value is KnowledgeArticleId =>
  KNOWLEDGE_ARTICLE_IDS.includes(value as KnowledgeArticleId)

export const knowledgePath = (id?: string) => (id ? `/knowledge/${id}` : '/knowledge')
