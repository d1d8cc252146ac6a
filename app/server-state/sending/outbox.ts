import { type Check, readStrictly } from '@api/checks'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { hasSignedOut, onOwnerChange, UNSENT_PREFIX } from '@/session/state/userDeparture'

interface OutboxOptions<Item> {
  /** The fields needed to show a text. One that lacks them, such as another release's, stays in storage. */
  needs: Check<object>
  /** A text from an earlier visit, or as another window has changed it. */
  show: (item: Item) => void
  /** Another window has deleted the text, or seen it arrive. */
  hide: (id: string) => void
}

/**
 * Stores drafts and sent messages until they have arrived or are deleted. Each has a key of its own, so that
 * windows don't overwrite each other's.
 */
export function createOutbox<Item>(kind: string, { needs, show, hide }: OutboxOptions<Item>) {
  let uid = ''
  /** What is stored, by id. Null if this window has deleted it. */
  const stored = new Map<string, string | null>()
  /** Texts that don't fit into the storage as they are now and are lost with the page. */
  const unsaved = new Set<string>()
  const scope = () => `${UNSENT_PREFIX}${uid}:${kind}:`

  function read(key: string, text: string | null) {
    const id = key.slice(scope().length)
    // A window that was suspended may write it once more.
    if (stored.get(id) === null) return void deviceStorage.write(key, null)
    if (text === stored.get(id)) return
    if (text === null) {
      if (!stored.delete(id)) return
      unsaved.delete(id)
      return hide(id)
    }
    stored.set(id, text)
    const item = parse(text)
    if (readStrictly(needs, item)) show(item)
  }

  // Undefined in unit tests without a browser.
  globalThis.window?.addEventListener('storage', ({ key }) => {
    // Not its `newValue`, since a later one may have been read already.
    if (uid && key?.startsWith(scope())) read(key, deviceStorage.read(key))
  })
  globalThis.window?.addEventListener('beforeunload', (event) => {
    if (unsaved.size) event.preventDefault()
  })

  /** Shows what other windows have changed, which their events may tell too late. */
  function refresh() {
    if (!uid) return
    const known = [...stored].flatMap(([id, text]) => (text ? scope() + id : []))
    for (const key of new Set([...known, ...deviceStorage.keys(scope())])) read(key, deviceStorage.read(key))
  }

  return {
    /** Shows what the person has not sent yet. Others' texts stay in storage. */
    open(owner: string) {
      uid = owner
      stored.clear()
      unsaved.clear()
      refresh()
    },
    refresh,
    /** False if it doesn't fit. The storage then holds the version before, if any. */
    put(id: string, item: Item) {
      const text = JSON.stringify(item)
      if (!uid || hasSignedOut(uid)) return true
      const isStored = stored.get(id) === text || deviceStorage.write(scope() + id, text)
      if (isStored) stored.set(id, text)
      unsaved[isStored ? 'delete' : 'add'](id)
      return isStored
    },
    /** Call when the text has arrived, has another place, or is deleted by its writer. */
    delete(id: string) {
      unsaved.delete(id)
      if (!stored.get(id)) return
      stored.set(id, null)
      deviceStorage.write(scope() + id, null)
    },
  }
}

function parse(text: string) {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** Deletes the texts of a person who has signed out or been followed by somebody else. */
export const startOutbox: StartStep = () =>
  onOwnerChange((uid) => {
    const isOthers = (key: string) =>
      key.startsWith(UNSENT_PREFIX) && !key.startsWith(`${UNSENT_PREFIX}${uid}:`)
    for (const storage of [deviceStorage, tabStorage]) storage.removeWhere(isOthers)
  })
