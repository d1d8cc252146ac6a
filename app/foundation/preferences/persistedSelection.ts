import { type Ref, ref } from 'vue'
import { deviceStorage, tabStorage } from './storage'

const KEY_PREFIX = 'ombrix:selected-'

const selections = new Map<string, Ref<string | null>>()

/**
 * Creates a composable for a shared, stored selection: `const useX = createPersistedSelection({ name: 'x'
 * })`.
 */
export function createPersistedSelection({ name, persist = true }: { name: string; persist?: boolean }) {
  const key = KEY_PREFIX + name

  return function usePersistedSelection() {
    let selectedId = selections.get(name)
    if (!selectedId) {
      // New tabs begin with the latest selection, and keep theirs over a reload, also "none".
      const start = persist ? (tabStorage.read(key) ?? deviceStorage.read(key)) : null
      if (persist) tabStorage.write(key, start ?? '')
      selectedId = ref(start || null)
      selections.set(name, selectedId)
    }
    const shared = selectedId
    return {
      selectedId: shared,
      setSelectedId(id: string | null) {
        shared.value = id
        if (!persist) return
        tabStorage.write(key, id ?? '')
        deviceStorage.write(key, id)
      },
    }
  }
}

/** Clears all selections when the user changes. `keepStored` leaves what the next one has stored since. */
export function clearPersistedSelections({ keepStored = false } = {}) {
  for (const key of tabStorage.keys(KEY_PREFIX)) tabStorage.write(key, '')
  if (!keepStored) deviceStorage.removeWhere((key) => key.startsWith(KEY_PREFIX))
  for (const selectedId of selections.values()) selectedId.value = null
}
