export interface EntryDatabase {
  get: (key: string) => Promise<string | undefined>
  set: (key: string, value: string) => Promise<void>
  delete: (key: string) => Promise<void>
  list: (prefix: string) => Promise<[string, string][]>
}

const DATABASE = 'ombrix-query-cache'
const STORE = 'entries'

/** The IndexedDB store for cached queries, opened on first use. Every call fails where it is missing or blocked. */
export function openEntryDatabase(): EntryDatabase {
  let opening: Promise<IDBDatabase> | undefined

  const open = () => {
    const request = indexedDB.open(DATABASE, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE)
    return settled(request)
  }
  async function store(mode: IDBTransactionMode) {
    opening ??= open()
    return (await opening).transaction(STORE, mode).objectStore(STORE)
  }

  return {
    get: async (key) => settled((await store('readonly')).get(key)),
    set: async (key, value) => {
      await settled((await store('readwrite')).put(value, key))
    },
    delete: async (key) => {
      await settled((await store('readwrite')).delete(key))
    },
    async list(prefix) {
      const entries = await store('readonly')
      const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`)
      const [keys, values] = await Promise.all([
        settled(entries.getAllKeys(range)),
        settled(entries.getAll(range)),
      ])
      return keys.map((key, index) => [String(key), values[index]])
    },
  }
}

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
