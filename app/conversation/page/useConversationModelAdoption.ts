import { nextTick, type Ref, watch } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { findLastAssistantModel, flattenMessagePages } from '@/server-state/messages/historyPages'
import type { useMessageHistoryQuery } from '@/server-state/messages/useMessageHistoryQuery'

interface AdoptionOptions {
  selectedId: Readonly<Ref<string | null>>
  canonicalId: Readonly<Ref<string | null>>
  /** Whether the conversation's details are loaded. */
  isLoaded: () => boolean
  history: ReturnType<typeof useMessageHistoryQuery>
}

/** Selects the model that answered last in the opened conversation. */
export function useConversationModelAdoption({
  selectedId,
  canonicalId,
  isLoaded,
  history,
}: AdoptionOptions) {
  const { beginConversationModelAdoption, settleConversationModelAdoption } = useSelectedModel()
  const isWanted = usePreference('syncModelOnConversationSwitch')
  let lookup: { conversationId: string; generation: number; hasFetchedOlder: boolean } | null = null

  async function start() {
    const conversationId = isWanted.value ? canonicalId.value : null
    const generation = beginConversationModelAdoption(conversationId)
    lookup = conversationId ? { conversationId, generation, hasFetchedOlder: false } : null
    await nextTick()
    look()
  }

  function look() {
    if (!lookup || canonicalId.value !== lookup.conversationId) return
    const { data, isError, isRefetching, isFetchingNextPage, hasNextPage } = history
    if (!isError.value && (!data.value || !isLoaded())) return
    const messages = flattenMessagePages(data.value)
    // The previous conversation's may still be there for a moment.
    if (messages.some(({ conversationId: id }) => id && id !== lookup?.conversationId)) return
    const last = findLastAssistantModel(messages)
    if (!last.found && hasNextPage.value && !lookup.hasFetchedOlder) {
      if (isRefetching.value) return
      lookup.hasFetchedOlder = true
      return void history.fetchNextPage()
    }
    if (isFetchingNextPage.value) return
    const modelName = last.found ? last.modelName : null
    settleConversationModelAdoption(lookup.conversationId, modelName, lookup.generation)
    // What is cached counts until the newest answer is known.
    if (data.value && !isRefetching.value) lookup = null
  }

  watch(selectedId, (next, previous) => {
    if (!isSameConversation(previous, next)) void start()
  })
  watch(isWanted, start)
  const { data, isError, isRefetching, isFetchingNextPage } = history
  watch([isLoaded, data, isError, isRefetching, isFetchingNextPage], look)
  void start()
}
