import { shallowRef } from 'vue'

export type Stamped<Entry> = Entry & { id: number; at: string }

/** What happened on a bench, oldest first, each entry with a number and its time of day. */
export function useStampedLog<Entry extends object>({ limit = Number.POSITIVE_INFINITY } = {}) {
  const entries = shallowRef<Stamped<Entry>[]>([])
  let lastId = 0

  function record(entry: Entry) {
    const stamped = { ...entry, id: ++lastId, at: new Date().toLocaleTimeString() }
    entries.value = [...entries.value, stamped].slice(-limit)
  }

  return { entries, record }
}
