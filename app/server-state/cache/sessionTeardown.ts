import type { QueryClient, QueryKey } from '@tanstack/vue-query'
import type { Persistence } from './persistence'
import { PERSISTENCE_DOMAINS } from './persistenceDomains'

export type SessionTeardown = ReturnType<typeof createSessionTeardown>

/** Removes what one user, or everybody, left in the query cache and the browser database. */
export function createSessionTeardown(cache: QueryClient, persistence: Persistence) {
  const domains = Object.values(PERSISTENCE_DOMAINS)
  const persisters = Object.values(persistence)
  const forget = (keys: QueryKey[]) => {
    for (const queryKey of keys) cache.removeQueries({ queryKey })
  }
  return {
    async purgeUser(uid: string) {
      if (!uid) return
      forget(domains.map((domain) => domain.byUser(uid)))
      await Promise.all(persisters.map((persister) => persister.remove(uid)))
    },
    async expireSession() {
      forget(domains.map((domain) => domain.all))
      await Promise.all(persisters.map((persister) => persister.clear()))
    },
  }
}
