import { useRouter } from 'vue-router'
import {
  KNOWLEDGE_TAB_ID,
  type KnowledgeArticleId,
  knowledgePath,
} from '@/foundation/navigation/knowledgeArticleIds'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'
import { useAuthState } from './useAuthState'

/** Opens a help article: on its public page for visitors, in the settings overlay for signed-in users. */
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
