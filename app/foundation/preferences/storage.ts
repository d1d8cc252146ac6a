/** Wraps storage that may be blocked or full: reads return null and writes are dropped. */
const tolerant = (storage: () => Storage) => ({
  read(key: string): string | null {
    try {
      return storage().getItem(key)
    } catch {
      return null
    }
  },
  /** False when it could not be written. */
  write(key: string, text: string | null) {
    try {
      if (text === null) storage().removeItem(key)
      else storage().setItem(key, text)
      return true
    } catch {
      return false
    }
  },
  keys(prefix: string): string[] {
    try {
      return Object.keys(storage()).filter((key) => key.startsWith(prefix))
    } catch {
      return []
    }
  },
  removeWhere(isGone: (key: string) => boolean) {
    try {
      for (const key of Object.keys(storage())) if (isGone(key)) storage().removeItem(key)
    } catch {}
  },
})

/** Local storage. */
export const deviceStorage = tolerant(() => localStorage)

/** Session storage. */
export const tabStorage = tolerant(() => sessionStorage)
