import { computed, type Ref, ref } from 'vue'
import { deviceStorage, tabStorage } from './storage'

const KEY_PREFIX = 'ombrix:selected-'

const selections: Ref<string | null>[] = []

/** The id of something selected, until the user changes. */
export function createSelection(start: string | null = null) {
  const selectedId = ref(start)
  selections.push(selectedId)
  return selectedId
}

/** A stored selection. New tabs begin with the latest one, and keep theirs over a reload, also "none". */
export function createPersistedSelection(name: string) {
  const key = KEY_PREFIX + name
  const start = tabStorage.read(key) ?? deviceStorage.read(key)
  tabStorage.write(key, start ?? '')
  const selectedId = createSelection(start || null)

  return computed({
    get: () => selectedId.value,
    set(id) {
      selectedId.value = id
      tabStorage.write(key, id ?? '')
      deviceStorage.write(key, id)
    },
  })
}

/** Clears all selections when the user changes. `keepStored` leaves what the next one has stored since. */
export function clearPersistedSelections({ keepStored = false } = {}) {
  for (const key of tabStorage.keys(KEY_PREFIX)) tabStorage.write(key, '')
  if (!keepStored) deviceStorage.removeWhere((key) => key.startsWith(KEY_PREFIX))
  for (const selectedId of selections) selectedId.value = null
}
