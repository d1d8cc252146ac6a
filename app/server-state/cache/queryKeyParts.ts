import type { QueryKey } from '@tanstack/vue-query'

export type OptionalId = string | null | undefined

/** Stand where an id isn't known yet: the key stays whole, and its query waits. */
export const userPart = (uid: OptionalId) => uid || 'anonymous'
export const idPart = (id: OptionalId) => id || 'none'

/** The elements of a key that belongs to the domain and names a user, else nothing. */
export function readQueryKey(queryKey: QueryKey, domain: string) {
  const [first, uid, ...rest] = queryKey
  return first === domain && isId(uid) ? { uid, rest } : null
}

export const isId = (value: unknown): value is string => typeof value === 'string' && value !== ''
