import { type ShallowRef, shallowRef } from 'vue'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { onOwnerChange } from '../state/userDeparture'
import { type FieldEdit, isSame } from './fieldVersions'

export type FieldEdits = Record<string, FieldEdit>

interface FormDraft {
  edits: ShallowRef<FieldEdits>
  /** As this window has stored or restored it. */
  text: string | null
}

const PREFIX = 'ombrix:form-draft:'
const ownPrefix = (uid: string) => `${PREFIX}${uid}:`

/** This window's drafts, by storage key. */
const drafts = new Map<string, FormDraft>()

/**
 * Each window has its own draft of a form, which the tab's storage brings through a reload. The latest of all
 * is also found by windows that have none.
 */
export function openFormDraft(uid: string, form: string) {
  const key = ownPrefix(uid) + form
  const draft = drafts.get(key) ?? { edits: shallowRef({}), text: null }
  drafts.set(key, draft)
  const text = draft.text ?? tabStorage.read(key) ?? deviceStorage.read(key)
  if (text !== draft.text) {
    draft.edits.value = parse(text)
    draft.text = text
  }

  function write(edits: FieldEdits) {
    const unsaved = Object.entries(edits).filter(
      ([, { value, base, earlier }]) => earlier !== undefined || !isSame(value, base),
    )
    const previous = draft.text
    draft.text = unsaved.length ? JSON.stringify(Object.fromEntries(unsaved)) : null
    draft.edits.value = edits
    tabStorage.write(key, draft.text)
    // Another window may have stored its own since.
    if (draft.text || deviceStorage.read(key) === previous) deviceStorage.write(key, draft.text)
  }

  return { edits: draft.edits, write }
}

function parse(text: string | null): FieldEdits {
  try {
    return JSON.parse(text ?? '{}')
  } catch {
    return {}
  }
}

/** Runs at start, so that drafts are removed even if their form is never opened. */
export const startFormDrafts: StartStep = () => {
  onOwnerChange((uid) => {
    for (const { edits } of drafts.values()) edits.value = {}
    drafts.clear()
    for (const storage of [deviceStorage, tabStorage])
      storage.removeWhere((key) => key.startsWith(PREFIX) && !key.startsWith(ownPrefix(uid)))
  })
}
