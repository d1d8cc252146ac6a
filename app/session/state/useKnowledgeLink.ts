import { useRouter } from 'vue-router'
import {
  KNOWLEDGE_TAB_ID,
  type KnowledgeArticleId,
  knowledgePath,
} from '@/foundation/navigation/knowledgeArticleIds'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'
import { useAuthState } from './useAuthState'

/** Visitors read a help article on its public page, everybody else in settings, over what they were doing. */
export function useKnowledgeLink() {
  const router = useRouter()
  const { status } = useAuthState()
  const { openSettings } = useSettingsOverlay()

  async function open(id: KnowledgeArticleId) {
    if (status.value === 'anonymous') await router.push(knowledgePath(id))
    else await openSettings(KNOWLEDGE_TAB_ID, id)
  }

  return { to: knowledgePath, open }
}
