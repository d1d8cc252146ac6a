import type { ModelEntry } from '@api/records'
import { expect, test } from 'vitest'
import { computed, ref } from 'vue'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { newHistory } from '@/server-state/messages/historyPages'
import type { useMessageHistoryQuery } from '@/server-state/messages/useMessageHistoryQuery'
import { modelsQueryKeys } from '@/server-state/query-keys/modelQueryKeys'
import { answer } from '@/server-state/testing/records'
import { mockApi, soon, startSignedInApp, use } from '@/server-state/testing/signedInApp'
import { useConversationModelAdoption } from './useConversationModelAdoption'

test('a conversation brings its model along, also from cached messages', async () => {
  const { queryClient } = startSignedInApp()
  mockApi('getAllModelsHttp')
  const { selectedConversationId, setSelectedConversationId } = useSelectedConversation()
  const lastModels = ref<Record<string, string>>({})
  const isRefetching = ref(false)
  const data = computed(() => {
    const conversationId = selectedConversationId.value!
    const modelName = lastModels.value[conversationId]
    return modelName && newHistory([answer({ conversationId, modelName })])
  })
  const none = ref(false)
  const history = { data, isRefetching, isError: none, isFetchingNextPage: none, hasNextPage: none }
  setSelectedConversationId('first')
  const openPage = () =>
    use(() => {
      useConversationModelAdoption({
        selectedId: selectedConversationId,
        canonicalId: selectedConversationId,
        isLoaded: () => true,
        history: history as unknown as ReturnType<typeof useMessageHistoryQuery>,
      })
      return useSelectedModel()
    })
  const { currentModel, isModelKnown, setEditModel } = openPage()
  await soon()
  expect(isModelKnown.value).toBe(false)
  lastModels.value = { first: 'Cedar', second: 'Elm' }
  await soon()
  expect(isModelKnown.value).toBe(false)
  const models = ['Cedar', 'Elm', 'Fir'].map((name) => ({ id: name, name }) as ModelEntry)
  queryClient.setQueryData(modelsQueryKeys.list('sara'), models)
  await soon()
  expect(isModelKnown.value).toBe(true)
  expect(currentModel.value.name).toBe('Cedar')
  isRefetching.value = true
  setSelectedConversationId('second')
  await soon()
  expect(isModelKnown.value).toBe(true)
  expect(currentModel.value.name).toBe('Elm')
  lastModels.value = { second: 'Fir' }
  isRefetching.value = false
  await soon()
  expect(currentModel.value.name).toBe('Fir')

  // The page is left while an older question is edited.
  setEditModel('Cedar')
  expect(currentModel.value.name).toBe('Cedar')
  openPage()
  await soon()
  expect(currentModel.value.name).toBe('Fir')
})
