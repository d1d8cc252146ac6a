import type { QueryKey } from '@tanstack/vue-query'

interface DomainStore {
  prefix: string
  /**
   * Stored entries with another version are dropped. Raise it when a field changes its meaning: new and
   * missing fields are left to the query's schema.
   */
  buster: string
  persists: (queryKey: QueryKey) => boolean
}

interface CachedDomain {
  all: QueryKey
  byUser: (uid: string) => QueryKey
  store?: DomainStore
}

/** Every query domain with user data. Signing out removes them all. */
export const PERSISTENCE_DOMAINS = {
  userProfile: stored(['user', 'profile'], 'ombrix-user-profile', (key) => key.length === 3),
  workspace: stored(['workspace'], 'ombrix-workspace', isKind('list', 'detail')),
  models: stored(['models'], 'ombrix-models'),
  personalization: inMemory(['personalization']),
  favoriteModels: stored(['favorite-models'], 'ombrix-favorite-models'),
  conversation: stored(
    ['conversation'],
    'ombrix-conversation',
    (key) => key[2] === 'detail' || (key[2] === 'list' && key[3] === 'sidebar'),
  ),
  folder: stored(['folder'], 'ombrix-folder', isKind('list')),
  asset: inMemory(['asset']),
  brain: stored(['brain'], 'ombrix-brain', isKind('list')),
  message: stored(['message'], 'ombrix-message', isKind('history'), 'v2'),
  council: inMemory(['council']),
  research: inMemory(['research']),
  support: inMemory(['support']),
  subscription: stored(['subscription'], 'ombrix-subscription', isKind('active')),
} satisfies Record<string, CachedDomain>

export type PersistedDomainName = {
  [Name in keyof typeof PERSISTENCE_DOMAINS]: (typeof PERSISTENCE_DOMAINS)[Name]['store'] extends DomainStore
    ? Name
    : never
}[keyof typeof PERSISTENCE_DOMAINS]

function inMemory(all: QueryKey) {
  return { all, byUser: (uid: string): QueryKey => [...all, uid], store: undefined }
}

function stored(
  all: QueryKey,
  prefix: string,
  persists: DomainStore['persists'] = () => true,
  buster = 'v1',
) {
  return { ...inMemory(all), store: { prefix, buster, persists } }
}

/** Query keys are `[domain, userId, kind, ...arguments]`. */
function isKind(...kinds: string[]) {
  return (queryKey: QueryKey) => kinds.includes(String(queryKey[2]))
}
