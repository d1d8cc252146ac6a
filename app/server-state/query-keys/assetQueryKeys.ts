import { type OptionalId, userPart } from './queryKeyParts'

const assets = (uid: OptionalId) => ['asset', userPart(uid)] as const

export const assetQueryKeys = {
  all: ['asset'] as const,
  byUser: assets,
  /** The files that the person has uploaded. */
  list: (uid: OptionalId) => [...assets(uid), 'list'] as const,
}
