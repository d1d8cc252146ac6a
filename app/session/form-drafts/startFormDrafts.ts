import type { ShallowRef } from 'vue'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import { openChannel } from '@/foundation/runtime/openChannel'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { readLastConfirmedUid } from '../state/optimisticIdentity'
import { onOwnerChange } from '../state/userDeparture'
import type { FieldEdit } from './fieldVersions'

export type FieldEdits = Record<string, FieldEdit>

interface StoredDraft {
  edits: ShallowRef<FieldEdits>
  /** As this window has stored or restored it. */
  text: string | null
}

const PREFIX = 'ombrix:form-draft:'
export const formDraftKey = (uid: string, form = '') => `${PREFIX}${uid}:${form}`

/** This window's drafts, by storage key. */
export const formDrafts = new Map<string, StoredDraft>()

/** What all windows have typed into a form, the latest first: a line each. */
export const storedDrafts = (key: string) => deviceStorage.read(key)?.split('\n') ?? []

/** Puts a draft first, in place of the `previous` one. */
export function storeDraft(key: string, text: string | null, previous = text) {
  const others = storedDrafts(key).filter((other) => other !== text && other !== previous)
  deviceStorage.write(key, [text, ...others].filter(Boolean).join('\n') || null)
}

/** Tells other windows which draft has been sent, since they may show it too. */
export const sentDrafts = openChannel('ombrix:sent-drafts')

/** Runs at start, so that drafts are removed even if their form is never opened. */
export const startFormDrafts: StartStep = () => {
  // Another window may have begun with this window's draft, and replaced it.
  addEventListener('pagehide', () => {
    for (const key of tabStorage.keys(formDraftKey(readLastConfirmedUid())))
      storeDraft(key, tabStorage.read(key))
  })
  sentDrafts.onmessage = ({ data: { key, text } }) => {
    const own = tabStorage.read(key)
    if (own && own !== text) return
    tabStorage.write(key, null)
    const draft = formDrafts.get(key)
    if (draft) {
      draft.text = null
      draft.edits.value = {}
    }
  }
  onOwnerChange((uid) => {
    for (const { edits } of formDrafts.values()) edits.value = {}
    formDrafts.clear()
    for (const storage of [deviceStorage, tabStorage])
      storage.removeWhere((key) => key.startsWith(PREFIX) && !key.startsWith(formDraftKey(uid)))
  })
}
