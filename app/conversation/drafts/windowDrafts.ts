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

export async function findClosedWindows() {
  const { held = [], pending = [] } = (await locks?.query()) ?? {}
  const open = [windowId, ...[...held, ...pending].map(({ name }) => name?.slice(LOCK_PREFIX.length))]
  return {
    haveLeft(key: string) {
      const owner = OWN_KEY.exec(key)?.[2]
      return owner !== undefined && !open.includes(owner)
    },
  }
}
