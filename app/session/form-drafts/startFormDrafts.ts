import { shallowReactive } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { onOwnerChange } from '../state/userDeparture'

const PREFIX = 'ombrix:form-draft:'

export const formDraftKey = (uid: string, form = '') => `${PREFIX}${uid}:${form}`

/** Drafts that this page or another window has written, by storage key. */
export const formDrafts = shallowReactive(new Map<string, object>())

export function readFormDraft(key: string): object {
  try {
    return JSON.parse(deviceStorage.read(key) ?? '{}')
  } catch {
    return {}
  }
}

/** Runs at start, so that drafts are removed even if their form is never opened. */
export const startFormDrafts: StartStep = () => {
  onOwnerChange((uid) => {
    formDrafts.clear()
    deviceStorage.removeWhere((key) => key.startsWith(PREFIX) && !key.startsWith(formDraftKey(uid)))
  })
  // Follows changes from other windows, so that they don't overwrite each other's drafts.
  window.addEventListener('storage', ({ key }) => {
    if (key?.startsWith(PREFIX)) formDrafts.set(key, readFormDraft(key))
  })
}
