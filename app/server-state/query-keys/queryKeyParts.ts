import type { QueryKey } from '@tanstack/vue-query'

export type OptionalId = string | null | undefined

/** Placeholders for unknown ids. Queries with such a key stay disabled. */
export const userPart = (uid: OptionalId) => uid || 'anonymous'
export const idPart = (id: OptionalId) => id || 'none'

/** Splits a query key of the domain. Null for other domains and for keys without a user. */
export function readQueryKey(queryKey: QueryKey, domain: string) {
  const [first, uid, ...rest] = queryKey
  return first === domain && isId(uid) ? { uid, rest } : null
}

export const isId = (value: unknown): value is string => typeof value === 'string' && value !== ''
