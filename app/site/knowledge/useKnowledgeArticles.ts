import { computed } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import { KNOWLEDGE_ARTICLE_IDS, type KnowledgeArticleId } from '@/foundation/navigation/knowledgeArticleIds'
import { KNOWLEDGE_ARTICLES, type KnowledgeArticleText } from './articles'
import { type KnowledgeBody, knowledgeBodies } from './knowledgeBodies'
import { markdownToPlainText } from './knowledgeSearch'

export interface KnowledgeArticleEntry extends KnowledgeArticleText {
  id: KnowledgeArticleId
  icon: string
  /** Missing until it has been downloaded. */
  body?: KnowledgeBody
  plainBody: string
}

/** The articles in the interface language. */
export function useKnowledgeArticles() {
  const { code } = useLocale()
  const bodies = knowledgeBodies.use()
  const articles = computed(() =>
    KNOWLEDGE_ARTICLE_IDS.map((id): KnowledgeArticleEntry => {
      const { icon, text } = KNOWLEDGE_ARTICLES[id]
      const body = bodies.value?.get(id)
      const plainBody = markdownToPlainText(body?.text ?? '')
      return { id, icon, ...text[code.value], body, plainBody }
    }),
  )
  const byId = (id?: string | null) => articles.value.find((article) => article.id === id)
  return { articles, byId }
}
