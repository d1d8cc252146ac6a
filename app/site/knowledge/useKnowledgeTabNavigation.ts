import { computed } from 'vue'
import { isKnowledgeArticleId, KNOWLEDGE_TAB_ID } from '@/foundation/navigation/knowledgeArticleIds'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'

/** The article that is open in settings lives in the hash, so Back closes it. */
export function useKnowledgeTabNavigation() {
  const { activeTab, activeSub, openSub, clearSub } = useSettingsOverlay()
  const wanted = computed(() => (activeTab.value === KNOWLEDGE_TAB_ID ? activeSub.value : null))
  return {
    activeArticleId: computed(() => (isKnowledgeArticleId(wanted.value) ? wanted.value : null)),
    hasStaleArticle: computed(() => wanted.value !== null && !isKnowledgeArticleId(wanted.value)),
    openArticle: (id: string) => openSub(KNOWLEDGE_TAB_ID, id),
    closeArticle: () => clearSub(KNOWLEDGE_TAB_ID),
  }
}
