import { computed, shallowReactive, type WritableComputedRef } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'
import { useAuthState } from '@/session/state/useAuthState'
import { onOwnerChange } from '@/session/state/userDeparture'
import { FORM_DRAFT_PREFIX, formDraftKey } from './startFormDrafts'

const drafts = shallowReactive(new Map<string, object>())

onOwnerChange(() => drafts.clear())

// All windows show one draft, or the last one to write would wipe out the others'.
window.addEventListener('storage', ({ key }) => {
  if (key?.startsWith(FORM_DRAFT_PREFIX)) drafts.set(key, readStored(key))
})

/** What the signed-in person has typed into a form and not sent. It survives closing, resizing and reloading. */
export function useFormDraft<Draft extends object>(form: string, empty: Draft): WritableComputedRef<Draft> {
  const { uid } = useAuthState()
  const owner = uid.value
  const key = formDraftKey(owner, form)
  return computed({
    get: () => ({ ...empty, ...(drafts.get(key) ?? readStored(key)) }),
    set(draft) {
      // A response may arrive after its sender has signed out.
      if (uid.value !== owner) return
      drafts.set(key, draft)
      const text = JSON.stringify(draft)
      deviceStorage.write(key, text === JSON.stringify(empty) ? null : text)
    },
  })
}

function readStored(key: string): object {
  try {
    return JSON.parse(deviceStorage.read(key) ?? '{}')
  } catch {
    return {}
  }
}
