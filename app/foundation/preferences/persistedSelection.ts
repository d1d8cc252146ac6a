import { type Ref, ref } from 'vue'
import { deviceStorage } from './storage'

const KEY_PREFIX = 'ombrix:selected-'

const selections = new Map<string, Ref<string | null>>()

/** A selected id that the whole application shares: `const useX = createPersistedSelection({ name: 'x' })`. */
export function createPersistedSelection({ name, persist = true }: { name: string; persist?: boolean }) {
  const key = KEY_PREFIX + name

  return function usePersistedSelection() {
    let selectedId = selections.get(name)
    if (!selectedId) {
      selectedId = ref(persist ? deviceStorage.read(key) : null)
      selections.set(name, selectedId)
    }
    const shared = selectedId
    return {
      selectedId: shared,
      setSelectedId(id: string | null) {
        shared.value = id
        if (persist) deviceStorage.write(key, id)
      },
    }
  }
}

/** What the person before had selected is nothing to the next one, who may have selected something since. */
export function clearPersistedSelections({ keepStored = false } = {}) {
  if (!keepStored) deviceStorage.removeWhere((key) => key.startsWith(KEY_PREFIX))
  for (const selectedId of selections.values()) selectedId.value = null
}
