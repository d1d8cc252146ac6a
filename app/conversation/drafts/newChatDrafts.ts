import { tabStorage } from '@/foundation/preferences/storage'

const WINDOW_KEY = 'ombrix:window'
const LOCK_PREFIX = 'ombrix:window:'
const OWN_KEY = /^(new[\w-]*)~(.+)$/

/** Without locks nobody knows which windows are open, and all share one draft. */
const locks = navigator.locks as LockManager | undefined
const windowId = locks ? (tabStorage.read(WINDOW_KEY) ?? crypto.randomUUID()) : ''
// Only a reload finds its id: a duplicated tab copies the storage of one that is still open.
tabStorage.write(WINDOW_KEY, null)
window.addEventListener('pagehide', () => tabStorage.write(WINDOW_KEY, windowId || null))
void locks?.request(LOCK_PREFIX + windowId, () => new Promise(() => {}))

/** Two windows can begin two chats at once: each keeps the draft of its own. */
export const ownDraftKey = (key: string) => (windowId ? `${key}~${windowId}` : key)

/** Where the next window finds a draft that a closed one has left. */
export const sharedDraftKey = (key: string) => key.replace(OWN_KEY, '$1')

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
