import type { ShallowRef } from 'vue'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import type { StartStep } from '@/foundation/runtime/StartStep'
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

/** Runs at start, so that drafts are removed even if their form is never opened. */
export const startFormDrafts: StartStep = () => {
  onOwnerChange((uid) => {
    for (const { edits } of formDrafts.values()) edits.value = {}
    formDrafts.clear()
    for (const storage of [deviceStorage, tabStorage])
      storage.removeWhere((key) => key.startsWith(PREFIX) && !key.startsWith(formDraftKey(uid)))
  })
}
