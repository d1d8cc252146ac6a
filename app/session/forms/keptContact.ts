import { watch } from 'vue'
import { tabStorage } from '@/foundation/preferences/storage'

const KEYS = { name: 'ombrix:sign-in-name', email: 'ombrix:sign-in-email' }

/** What is typed into these fields survives a reload and a change to a sister page. */
export function keepContact<Field extends keyof typeof KEYS>(
  values: Record<Field, string>,
  ...fields: Field[]
) {
  for (const field of fields) {
    values[field] = tabStorage.read(KEYS[field]) ?? ''
    watch(
      () => values[field],
      (text) => tabStorage.write(KEYS[field], text || null),
    )
  }
}

export function forgetContact() {
  for (const key of Object.values(KEYS)) tabStorage.write(key, null)
}
