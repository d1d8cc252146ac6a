/** A page visited in this tab. */
export interface GoBackEntry {
  name: string
  params: Record<string, unknown>
  query: Record<string, unknown>
  hash: string
  raw: string
  /** `history.state.position` of the entry. */
  position: number
  skip: boolean
}

export interface GoBackStack {
  entries: GoBackEntry[]
  current: number
}

const MAX_ENTRIES = 50

const sorted = (record: Record<string, unknown>) =>
  JSON.stringify(
    Object.keys(record)
      .sort()
      .map((key) => [key, record[key]]),
  )

type Place = Pick<GoBackEntry, 'name' | 'params' | 'query'>

const isSamePlace = (a: Place, b: Place) =>
  a.name === b.name && sorted(a.params) === sorted(b.params) && sorted(a.query) === sorted(b.query)

/**
 * Returns the stack after a navigation. `pendingBack` is the index of an entry that is being returned to
 * by a push.
 */
export function recordVisit(
  { entries }: GoBackStack,
  entry: GoBackEntry,
  pendingBack: number | null,
): GoBackStack {
  const target = pendingBack === null ? undefined : entries[pendingBack]
  if (target && isSamePlace(target, entry)) {
    return { entries: [...entries.slice(0, pendingBack!), entry], current: pendingBack! }
  }
  const known = entries.findIndex(({ position }) => position === entry.position)
  if (known >= 0) {
    const later = isSamePlace(entries[known]!, entry) ? entries.slice(known + 1) : []
    return { entries: [...entries.slice(0, known), entry, ...later], current: known }
  }
  const kept = [...entries.filter(({ position }) => position < entry.position), entry].slice(-MAX_ENTRIES)
  return { entries: kept, current: kept.length - 1 }
}

/** The nearest earlier entry that is another page, isn't skipped and still exists. */
export function findBackTarget(
  { entries, current }: GoBackStack,
  here: Place | null,
  resolve: (entry: GoBackEntry) => string,
): { index: number; path: string; entry: GoBackEntry } | null {
  for (let index = current - 1; index >= 0; index--) {
    const entry = entries[index]
    if (!entry || entry.skip || (here && isSamePlace(entry, here))) continue
    const path = resolve(entry)
    if (path) return { index, path, entry }
  }
  return null
}

export function parseStoredStack(text: string | null, position: number): GoBackStack {
  let stored: unknown
  try {
    stored = JSON.parse(text ?? '')
  } catch {
    return { entries: [], current: -1 }
  }
  const entries = Array.isArray(stored) ? stored.filter(isEntry) : []
  return { entries, current: entries.findIndex((entry) => entry.position === position) }
}

function isEntry(value: unknown): value is GoBackEntry {
  const entry = value as GoBackEntry | null
  return (
    typeof entry?.name === 'string' &&
    typeof entry.raw === 'string' &&
    typeof entry.hash === 'string' &&
    typeof entry.position === 'number' &&
    typeof entry.skip === 'boolean' &&
    typeof entry.params === 'object' &&
    entry.params !== null &&
    typeof entry.query === 'object' &&
    entry.query !== null
  )
}
