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

interface Attempt {
  conversationId: string
  generation: number
  isDone: boolean
  isFetching: boolean
  hasFetchedOlder: boolean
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
  let current: Attempt | null = null

  const isCurrent = (attempt: Attempt) =>
    attempt === current && !attempt.isDone && isWanted.value && canonicalId.value === attempt.conversationId

  function settle(attempt: Attempt, modelName: string | null) {
    attempt.isDone = true
    settleConversationModelAdoption(attempt.conversationId, modelName, attempt.generation)
  }

  async function start() {
    current = null
    const conversationId = isWanted.value ? canonicalId.value : null
    const generation = beginConversationModelAdoption(conversationId)
    if (!conversationId) return
    const attempt = { conversationId, generation, isDone: false, isFetching: false, hasFetchedOlder: false }
    current = attempt
    await nextTick()
    await look(attempt)
  }

  async function look(attempt: Attempt): Promise<void> {
    if (!isCurrent(attempt) || attempt.isFetching) return
    const { data, isPending, isError, isRefetching, isFetchingNextPage, hasNextPage } = history
    if (isError.value && !data.value) return settle(attempt, null)
    if (isPending.value || isRefetching.value || isFetchingNextPage.value || !data.value || !isLoaded())
      return
    const messages = flattenMessagePages(data.value)
    if (messages.some(({ conversationId }) => conversationId !== attempt.conversationId)) return

    const last = findLastAssistantModel(messages)
    if (last.found) return settle(attempt, last.modelName)
    if (!hasNextPage.value || attempt.hasFetchedOlder) return settle(attempt, null)
    attempt.isFetching = true
    attempt.hasFetchedOlder = true
    const isFetched = await history.fetchNextPage().then(
      (result) => !result.isError,
      () => false,
    )
    attempt.isFetching = false
    if (!isCurrent(attempt)) return
    if (!isFetched) return settle(attempt, null)
    return look(attempt)
  }

  watch(selectedId, (next, previous) => {
    if (!isSameConversation(previous, next)) void start()
  })
  watch(isWanted, start)
  watch(
    [
      isLoaded,
      history.data,
      history.isPending,
      history.isError,
      history.isRefetching,
      history.hasNextPage,
      history.isFetchingNextPage,
    ],
    () => {
      if (current) void look(current)
    },
  )
  void start()
}
