import { shallowRef } from 'vue'
import { tabStorage } from '@/foundation/preferences/storage'
import { isSame } from './fieldVersions'
import {
  type FieldEdits,
  formDraftKey,
  formDrafts,
  sentDrafts,
  storeDraft,
  storedDrafts,
} from './startFormDrafts'

/**
 * Each window has its own draft of a form, which the tab's storage brings through a reload. The latest of all
 * is also found by windows that have none.
 */
export function openFormDraft(uid: string, form: string) {
  const key = formDraftKey(uid, form)
  const draft = formDrafts.get(key) ?? { edits: shallowRef({}), text: null }
  formDrafts.set(key, draft)
  const text = draft.text ?? tabStorage.read(key) ?? storedDrafts(key)[0] ?? null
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
    storeDraft(key, draft.text, previous)
  }

  return {
    edits: draft.edits,
    write,
    clearSent() {
      sentDrafts.postMessage({ key, text: draft.text })
      write({})
    },
  }
}

function parse(text: string | null): FieldEdits {
  try {
    return JSON.parse(text ?? '{}')
  } catch {
    return {}
  }
}
