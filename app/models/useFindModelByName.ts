/*
 * Looks a name up in the user's own models, or in the public ones while the own list is undefined;
 * an empty own list still counts.
 */
import { useModelsQuery, usePublicModelsQuery } from '../server-state/modelQueries'
import { findModelNamed } from './modelRecords'

/** Visitors look models up in the public catalogue. */
export function useFindModelByName() {
  const { data: ownModels } = useModelsQuery()
  const { data: publicModels } = usePublicModelsQuery()
  return {
    findModelByName: (name: string | null | undefined) =>
      findModelNamed(name, ownModels.value ?? publicModels.value ?? []),
  }
}
