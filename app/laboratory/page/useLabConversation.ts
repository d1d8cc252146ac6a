import { computed, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useActiveConversationReport } from '@/conversation/page/useActiveConversationReport'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { flattenConversationPages } from '@/server-state/conversations/conversationPages'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { flattenLabHistory } from '@/server-state/laboratory/createLaboratory'
import { useConversationSurface } from '@/server-state/laboratory/useConversationSurface'
import type { LabDescription } from './LabDescription'

export type ShownLabConversation = ReturnType<typeof useLabConversation>

/** Module state, since scroll positions are stored by view key. */
let newViews = 0
/** The new transcripts in which the labs were left. */
const leftViews = new Map<string, string>()

/** The conversation in a lab page's URL, with status and history. */
export function useLabConversation(lab: LabDescription) {
  const route = useRoute()
  const router = useRouter()
  const { selectedConversationId: conversationId, setSelectedConversationId } = useSelectedConversation()

  /** The transcript's identity; adoption doesn't change it. */
  const viewKey = ref('')
  const openNewView = () => {
    viewKey.value = `${lab.id}-new:${newViews++}`
    leftViews.set(lab.id, viewKey.value)
  }
  let adoptedId: string | null = null

  watch(
    () => (typeof route.params.id === 'string' && route.params.id) || null,
    (id, previous) => {
      const isEntering = previous === undefined
      const left = leftViews.get(lab.id)
      if (id) {
        leftViews.delete(lab.id)
        if (id !== adoptedId) viewKey.value = id
      } else if (isEntering && left) {
        viewKey.value = left
      } else {
        openNewView()
      }
      adoptedId = null
      setSelectedConversationId(id)
    },
    { immediate: true },
  )

  // "New" in a new conversation doesn't change the address.
  onRepeatedNavigation((to) => {
    if (!to.params.id) openNewView()
  })

  function adopt(id: string) {
    adoptedId = conversationId.value ? null : id
    setSelectedConversationId(id)
    void router.replace({ name: CONVERSATION_ROUTES[lab.id], params: { id }, hash: route.hash })
  }

  const { data: record } = useConversationQuery(conversationId)
  const { data: list } = lab.data.useConversationsQuery()
  const conversation = computed(() =>
    record.value?.id === conversationId.value
      ? record.value
      : flattenConversationPages(list.value).find(({ id }) => id === conversationId.value),
  )
  const historyQuery = lab.data.useConversationHistoryQuery(conversationId, () => conversation.value?.status)

  // The address names a conversation of the other lab, or of the chat.
  const surface = useConversationSurface(conversation)
  watch(
    surface,
    (home) => {
      if (!home || home === lab.id) return
      void router.replace({ name: CONVERSATION_ROUTES[home], params: { id: conversationId.value } })
    },
    { immediate: true },
  )

  useActiveConversationReport(conversationId, { room: false })

  return {
    conversationId,
    viewKey,
    conversation,
    historyQuery,
    history: computed(() => historyQuery.data.value && flattenLabHistory(historyQuery.data.value)),
    adopt,
  }
}
