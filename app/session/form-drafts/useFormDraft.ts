import { computed, type WritableComputedRef, watch } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'
import { useAuthState } from '../state/useAuthState'
import { formDraftKey, formDrafts, readFormDraft } from './startFormDrafts'

/** A form's unsent input, kept in local storage for the signed-in user. */
export function useFormDraft<Draft extends object>(form: string, empty: Draft): WritableComputedRef<Draft> {
  const { uid } = useAuthState()
  const owner = uid.value
  const key = formDraftKey(owner, form)
  return computed({
    get: () => ({ ...empty, ...(formDrafts.get(key) ?? readFormDraft(key)) }),
    set(draft) {
      // The user may have signed out before a response arrived.
      if (uid.value !== owner) return
      formDrafts.set(key, draft)
      const text = JSON.stringify(draft)
      deviceStorage.write(key, text === JSON.stringify(empty) ? null : text)
    },
  })
}

/**
 * The safety copy of a form that holds its own values. Two windows may fill in the same form, so `write`
 * with an empty draft removes only what this window has written or restored.
 */
export function useFormCopy<Draft extends object>(form: string, empty: Draft) {
  const stored = useFormDraft(form, empty)
  let own = JSON.stringify(empty)
  return {
    restore() {
      own = JSON.stringify(stored.value)
      return stored.value
    },
    write(draft: Draft) {
      const text = JSON.stringify(draft)
      if (text === JSON.stringify(empty) && JSON.stringify(stored.value) !== own) return
      stored.value = draft
      own = text
    },
  }
}

/**
 * Restores earlier input into a form's reactive values and saves changes from now on. Call the returned
 * function when the form is saved or cancelled.
 */
export function keepTypedValues<Values extends object>(form: string, values: Values) {
  const stored = { ...values }
  const typed = useFormCopy<Partial<Values>>(form, {})
  Object.assign(values, typed.restore())
  watch(values, () => {
    const names = Object.keys(stored) as (keyof Values)[]
    const changed = names.filter((name) => values[name] !== stored[name])
    typed.write(Object.fromEntries(changed.map((name) => [name, values[name]])) as Partial<Values>)
  })
  return () => typed.write({})
}
