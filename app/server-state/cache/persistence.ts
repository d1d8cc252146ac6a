import { type EntryDatabase, openEntryDatabase } from './entryDatabase'
import { PERSISTENCE_DOMAINS, type PersistedDomainName } from './persistenceDomains'
import { createQueryPersister, type QueryPersister } from './queryPersister'

export type { QueryPersister }

/** The stores of the cached domains that survive a restart: `useService('$persistence').workspace`. */
export type Persistence = Record<PersistedDomainName, QueryPersister>

export function createPersistence(database: EntryDatabase | undefined = openEntryDatabase()) {
  const stores = Object.entries(PERSISTENCE_DOMAINS).flatMap(([name, { all, byUser, store }]) =>
    store ? [[name, createQueryPersister({ all, byUser, ...store }, database)]] : [],
  )
  return Object.fromEntries(stores) as Persistence
}
