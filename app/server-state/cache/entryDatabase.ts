export interface EntryDatabase {
  get: (key: string) => Promise<string | undefined>
  set: (key: string, value: string) => Promise<unknown>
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
  /** Commits at once: WebKit keeps the open transaction of a page that is left, and later ones would wait for it. */
  async function run<T>(mode: IDBTransactionMode, ask: (entries: IDBObjectStore) => Promise<T>) {
    opening ??= open()
    const transaction = (await opening).transaction(STORE, mode)
    const answer = ask(transaction.objectStore(STORE))
    transaction.commit()
    return answer
  }

  return {
    get: (key) => run('readonly', (entries) => settled(entries.get(key))),
    set: (key, value) => run('readwrite', (entries) => settled(entries.put(value, key))),
    delete: (key) => run('readwrite', (entries) => settled(entries.delete(key))),
    async list(prefix) {
      const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`)
      const [keys, values] = await run('readonly', (entries) =>
        Promise.all([settled(entries.getAllKeys(range)), settled(entries.getAll(range))]),
      )
      return keys.map((key, index) => [String(key), values[index]])
    },
  }
}

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
