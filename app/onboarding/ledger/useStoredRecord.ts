import { useEventListener } from '@vueuse/core'
import { computed, shallowRef, type WritableComputedRef } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'

/**
 * A JSON record in local storage, synced with other windows. Unlike preferences, it is kept when the user
 * changes. `read` validates the stored value, which may be missing.
 */
export function useStoredRecord<T>(key: string, read: (stored: unknown) => T): WritableComputedRef<T> {
  const text = deviceStorage.read(key)
  const record = shallowRef(read(parse(key, text)))
  const write = () => deviceStorage.write(key, JSON.stringify(record.value))
  if (text === null) write()

  useEventListener('storage', (event) => {
    if (event.key === key) record.value = read(parse(key, event.newValue))
  })

  return computed({
    get: () => record.value,
    set(next) {
      if (next === record.value) return
      record.value = next
      write()
    },
  })
}

function parse(key: string, text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch (error) {
    console.error(`The stored value of ${key} is not JSON`, error)
    return null
  }
}
