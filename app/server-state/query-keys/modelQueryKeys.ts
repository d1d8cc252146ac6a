import { idPart, type OptionalId, userPart } from './queryKeyParts'

const models = (uid: OptionalId) => ['models', userPart(uid)] as const

export const modelsQueryKeys = {
  all: ['models'] as const,
  byUser: models,
  list: (uid: OptionalId) => [...models(uid), 'list'] as const,
  accessibleAll: (uid: OptionalId) => [...models(uid), 'accessible'] as const,
  accessible: (uid: OptionalId, workspaceId: OptionalId) =>
    [...models(uid), 'accessible', idPart(workspaceId)] as const,
}

/** The public catalogue, not scoped to a user. */
export const publicModelsQueryKeys = {
  all: ['public-models'] as const,
  list: () => ['public-models', 'list'] as const,
}

const favorites = (uid: OptionalId) => ['favorite-models', userPart(uid)] as const

export const favoriteModelsQueryKeys = {
  all: ['favorite-models'] as const,
  byUser: favorites,
  /** Holds the names of the favourite models in their order. */
  list: (uid: OptionalId) => [...favorites(uid), 'list'] as const,
  /** Mutation key. Events don't touch the list while such a mutation runs. */
  update: () => ['favorite-models', 'update'] as const,
}
