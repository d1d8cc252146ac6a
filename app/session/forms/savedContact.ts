import { watch } from 'vue'
import { tabStorage } from '@/foundation/preferences/storage'

const KEYS = { name: 'ombrix:sign-in-name', email: 'ombrix:sign-in-email' }

/** Keeps these fields over a reload and between the sign-in and sign-up pages. */
export function saveContactFields<Field extends keyof typeof KEYS>(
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
