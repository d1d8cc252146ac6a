import type { LocaleCode } from '@/foundation/i18n/locales'
import { KNOWLEDGE_ARTICLE_IDS } from '@/foundation/navigation/knowledgeArticleIds'
import { localizedContent } from '../localizedContent'

interface MarkdownFile {
  text: string
  html: string
}

export interface KnowledgeBody extends MarkdownFile {
  locale: LocaleCode
  /** The article has no body in the wanted language. */
  isFallback: boolean
}

const files = import.meta.glob<MarkdownFile>('./bodies/*/*.md', { import: 'default' })

async function getKnowledgeBody(id: string, wanted: LocaleCode): Promise<KnowledgeBody> {
  const locale = `./bodies/${id}/${wanted}.md` in files ? wanted : 'en'
  const file = (await files[`./bodies/${id}/${locale}.md`]?.()) ?? { text: '', html: '' }
  return { ...file, locale, isFallback: locale !== wanted }
}

/** Every article's body, by its id. */
export const knowledgeBodies = localizedContent(async (locale) => {
  const bodies = KNOWLEDGE_ARTICLE_IDS.map(async (id) => [id, await getKnowledgeBody(id, locale)] as const)
  return new Map(await Promise.all(bodies))
})
