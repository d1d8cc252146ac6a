import { type OptionalId, userPart } from './queryKeyParts'

const profile = ['user', 'profile'] as const

export const userProfileQueryKeys = {
  all: profile,
  byUser: (uid: OptionalId) => [...profile, userPart(uid)] as const,
  /** Mutation key, for `isMutating`. */
  update: () => [...profile, 'update'] as const,
}

const personalization = (uid: OptionalId) => ['personalization', userPart(uid)] as const

export const personalizationQueryKeys = {
  all: ['personalization'] as const,
  byUser: personalization,
  customInstructions: (uid: OptionalId) => [...personalization(uid), 'custom-instructions'] as const,
}
