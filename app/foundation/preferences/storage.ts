/** Storage that may be blocked, full or broken: reads give null, writes are dropped and the value lives on in memory. */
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
  removeWhere(isGone: (key: string) => boolean) {
    try {
      for (const key of Object.keys(storage())) if (isGone(key)) storage().removeItem(key)
    } catch {}
  },
})

/** Remembered on this device. */
export const deviceStorage = tolerant(() => localStorage)

/** Remembered by this tab until it closes, through reloads and visits to other sites. */
export const tabStorage = tolerant(() => sessionStorage)
