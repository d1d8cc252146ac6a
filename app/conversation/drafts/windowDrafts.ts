import { promiseTimeout } from '@vueuse/core'
import { tabStorage } from '@/foundation/preferences/storage'

const WINDOW_KEY = 'ombrix:window'
const LOCK_PREFIX = 'ombrix:window:'
const OWN_KEY = /^(.+)~([\da-f-]{36})$/

/** Without Web Locks, all windows share one draft. */
const locks = navigator.locks as LockManager | undefined
const windowId = locks ? (tabStorage.read(WINDOW_KEY) ?? crypto.randomUUID()) : ''
// Written only when the page closes, since a duplicated tab copies the session storage.
tabStorage.write(WINDOW_KEY, null)
window.addEventListener('pagehide', () => tabStorage.write(WINDOW_KEY, windowId || null))
// Refused where the browser blocks storage.
locks?.request(LOCK_PREFIX + windowId, () => new Promise(() => {})).catch(console.warn)

/** The key of this window's own draft: of its new chat, or where another window writes in the same conversation. */
export const ownDraftKey = (key: string) => (windowId ? `${sharedDraftKey(key)}~${windowId}` : key)

/** The shared key, for drafts left by closed windows. */
export const sharedDraftKey = (key: string) => key.replace(OWN_KEY, '$1')

export const isOwnDraftKey = (key: string) => OWN_KEY.test(key)

/** The window that keeps the draft for itself. None for a shared one. */
export const windowOf = (key: string) => OWN_KEY.exec(key)?.[2] ?? ''

/** The closed windows from which only this one may take for a second. */
const held = new Set<string>()

/** Calls `take` if the window has closed, unless another one has just done so. */
export async function takeFromClosed(owner: string, take: () => void) {
  if (owner === windowId) return
  if (!locks || held.has(owner)) return take()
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
    locks.request(LOCK_PREFIX + owner, { ifAvailable: true }, whileLocked).catch(reject)
  })
}
