import { shallowRef } from 'vue'
import { tabStorage } from '@/foundation/preferences/storage'

const WINDOW_KEY = 'ombrix:window'
const LOCK_PREFIX = 'ombrix:window:'

const windowId = tabStorage.read(WINDOW_KEY) ?? crypto.randomUUID()
const untilClosed = () => new Promise<void>(() => {})

function takePlace() {
  // Written only when the page closes, since a duplicated tab copies the session storage.
  tabStorage.write(WINDOW_KEY, null)
  // Stolen, since another window may have taken this one for closed while it was reloading.
  navigator.locks.request(LOCK_PREFIX + windowId, { steal: true }, untilClosed).catch(console.warn)
}
takePlace()
window.addEventListener('pagehide', () => tabStorage.write(WINDOW_KEY, windowId))
// Safari releases the lock of a page that is left, though Back may show it again.
window.addEventListener('pageshow', ({ persisted }) => persisted && takePlace())

/** This window, and closed ones in whose place it stands until they open again. */
export type Windows = readonly [own: string, ...closed: string[]]
export const windows = shallowRef<Windows>([windowId])

/** Stands in for those of the windows that have closed, unless another one already does. */
export function standInFor(ids: readonly string[]) {
  for (const id of ids) {
    const whileClosed = (lock: Lock | null) => {
      if (!lock) return
      windows.value = [...windows.value, id]
      return untilClosed()
    }
    navigator.locks.request(LOCK_PREFIX + id, { ifAvailable: true }, whileClosed).catch(() => {
      windows.value = [windowId, ...windows.value.slice(1).filter((other) => other !== id)]
    })
  }
}
