import { partialMatchKey, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import { openEntryDatabase } from './entryDatabase'
import { PERSISTENCE_DOMAINS, type PersistedDomainName } from './persistenceDomains'
import { createQueryPersister, type QueryPersister } from './queryPersister'

/** The stores of the cached domains that survive a restart: `persistenceOf(queryClient).workspace`. */
export type Persistence = Record<PersistedDomainName, QueryPersister>

export const persistenceOf = memoizeByObject((_: QueryClient) => createPersistence())

export function createPersistence(database = openEntryDatabase()) {
  const stores = Object.entries(PERSISTENCE_DOMAINS).flatMap(([name, { all, byUser, store }]) =>
    store ? [[name, createQueryPersister({ all, byUser, ...store }, database)]] : [],
  )
  return Object.fromEntries(stores) as Persistence
}

/** Stores the matching queries of one domain as they are in the cache now. */
export async function persistQueries(
  queryClient: QueryClient,
  filters: { queryKey: QueryKey; exact?: boolean },
) {
  const persistence = persistenceOf(queryClient)
  const names = Object.keys(persistence) as PersistedDomainName[]
  const name = names.find((each) => partialMatchKey(filters.queryKey, PERSISTENCE_DOMAINS[each].all))
  if (name) await persistence[name].persistQueries(queryClient, filters)
}
