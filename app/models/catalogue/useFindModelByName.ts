import { createSharedComposable } from '@vueuse/core'
import { useModelsQuery, usePublicModelsQuery } from '@/server-state/models/modelQueries'
import { matchesModelQuery } from './matchesModelQuery'
import { findModelNamed } from './modelRecords'

/** Visitors look models up in the public catalogue. Shared, because every answer of a long transcript asks. */
export const useFindModelByName = createSharedComposable(() => {
  const { data: ownModels } = useModelsQuery()
  const { data: publicModels } = usePublicModelsQuery()
  const models = () => ownModels.value ?? publicModels.value ?? []
  return {
    findModelByName: (name: string | null | undefined) => findModelNamed(name, models()),
    /** Whether a search would find any. */
    matchesModel: (query: string) => models().some((model) => matchesModelQuery(model, query)),
  }
})
