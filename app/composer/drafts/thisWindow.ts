import { promiseTimeout } from '@vueuse/core'
import { tabStorage } from '@/foundation/preferences/storage'

const WINDOW_KEY = 'ombrix:window'
const LOCK_PREFIX = 'ombrix:window:'

export const windowId = tabStorage.read(WINDOW_KEY) ?? crypto.randomUUID()
// Written only when the page closes, since a duplicated tab copies the session storage.
tabStorage.write(WINDOW_KEY, null)
window.addEventListener('pagehide', () => tabStorage.write(WINDOW_KEY, windowId))
// Refused where the browser blocks storage.
navigator.locks.request(LOCK_PREFIX + windowId, () => new Promise(() => {})).catch(console.warn)

/** The closed windows from which only this one may take for a second. */
const held = new Set<string>()

/** Calls `take` if the window has closed, unless another one has just done so. */
export async function takeFromClosed(owner: string, take: () => void) {
  if (owner === windowId) return
  if (held.has(owner)) return take()
  await new Promise<void>((resolve, reject) => {
    async function whileLocked(lock: Lock | null) {
      if (!lock) return resolve()
      held.add(owner)
      take()
      resolve()
      // Other windows learn a little later what has changed in the storage.
      await promiseTimeout(1000)
      held.delete(owner)
    }
    navigator.locks.request(LOCK_PREFIX + owner, { ifAvailable: true }, whileLocked).catch(reject)
  })
}
