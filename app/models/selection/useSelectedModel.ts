import { AUTO_MODELS, type AutoModel, isAutoModel } from '@api/automaticModels'
import { listOf, readLeniently } from '@api/checks'
import { modelEntry } from '@api/recordSchemas'
import type { ModelEntry } from '@api/records'
import { computed, readonly, ref } from 'vue'
import { createPersistedSelection } from '@/foundation/preferences/persistedSelection'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useModelsQuery } from '@/server-state/models/modelQueries'

export type SelectableModel = ModelEntry | AutoModel

interface ConversationModel {
  conversationId: string
  modelName: string
}

const preference = createPersistedSelection('model')

/** The model last used in the open conversation, and the one that an edited message had asked. */
const adopted = ref<ConversationModel | null>(null)
const edited = ref<ConversationModel | null>(null)
/** True until the opened conversation's messages tell which model answers in it. */
const isBeingLookedUp = ref(false)
/** Counts how often the person has picked a model. */
const picks = ref(0)
/** Incremented with every change, so that results of earlier lookups are ignored. */
let generation = 0

/** The model for the next message, unless it mentions another one. */
export function useSelectedModel() {
  const { selectedConversationId } = useSelectedConversation()
  const { data: catalogue } = useModelsQuery()
  const preferred = computed(() => readPreference(preference.value))
  const catalogModels = computed(() => catalogue.value ?? [])
  const allModels = computed<SelectableModel[]>(() => [...AUTO_MODELS, ...catalogModels.value])

  const byName = (name?: string) => allModels.value.find((model) => model.name === name)
  const modelHere = (choice: ConversationModel | null) =>
    choice && choice.conversationId === selectedConversationId.value ? byName(choice.modelName) : undefined

  const currentModel = computed<SelectableModel>(() => {
    // Uses the stored snapshot until the catalogue has loaded.
    const stored = byName(preferred.value?.name) ?? (catalogue.value ? undefined : preferred.value?.snapshot)
    return modelHere(edited.value) ?? modelHere(adopted.value) ?? stored ?? AUTO_MODELS[0]
  })

  function beginConversationModelAdoption(conversationId?: string | null): number {
    edited.value = null
    adopted.value = conversationId && adopted.value ? { ...adopted.value, conversationId } : null
    isBeingLookedUp.value = !!conversationId
    return ++generation
  }

  function choose(model: SelectableModel | null) {
    picks.value++
    beginConversationModelAdoption()
    preference.value = model && JSON.stringify(model)
  }

  return {
    currentModel,
    /** False while the conversation's model is still being looked up. */
    isModelKnown: computed(() => {
      const choice = edited.value ?? adopted.value
      return !isBeingLookedUp.value && (!choice || !!catalogue.value || !!byName(choice.modelName))
    }),
    picks: readonly(picks),
    catalogModels,
    allModels,
    beginConversationModelAdoption,
    settleConversationModelAdoption(
      conversationId: string | null,
      modelName: string | null,
      of: number,
    ): boolean {
      if (!conversationId || of !== generation) return false
      adopted.value = inConversation(conversationId, modelName)
      isBeingLookedUp.value = false
      return true
    },
    setEditModel(modelName: string | null) {
      edited.value = inConversation(selectedConversationId.value, modelName)
    },
    storeModel(model: SelectableModel | null | undefined) {
      if (model) choose(model)
    },
    setSelectedModelId(id: string | null) {
      const model = id ? allModels.value.find((candidate) => candidate.id === id) : null
      if (model !== undefined) choose(model)
    },
  }
}

function inConversation(conversationId: string | null, modelName: string | null): ConversationModel | null {
  const name = modelName?.trim()
  return conversationId && name ? { conversationId, modelName: name } : null
}

const readSnapshot = (record: unknown) => readLeniently(listOf(modelEntry), [record], 'the stored model')[0]

/** Older versions stored the bare name. */
function readPreference(text: string | null): { name: string; snapshot?: SelectableModel } | null {
  if (!text) return null
  try {
    const record = JSON.parse(text)
    return typeof record?.name === 'string'
      ? { name: record.name, snapshot: isAutoModel(record.id) ? undefined : readSnapshot(record) }
      : null
  } catch {
    return { name: text }
  }
}
