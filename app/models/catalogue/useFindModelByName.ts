import { createSharedComposable } from '@vueuse/core'
import { useModelsQuery, usePublicModelsQuery } from '@/server-state/models/modelQueries'
import { findModelNamed } from './modelRecords'

/** Visitors look models up in the public catalogue. Shared, because every answer of a long transcript asks. */
export const useFindModelByName = createSharedComposable(() => {
  const { data: ownModels } = useModelsQuery()
  const { data: publicModels } = usePublicModelsQuery()
  return {
    findModelByName: (name: string | null | undefined) =>
      findModelNamed(name, ownModels.value ?? publicModels.value ?? []),
  }
})
