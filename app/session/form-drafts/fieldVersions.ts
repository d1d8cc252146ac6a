/** What somebody has typed into a field and not saved. */
export interface FieldEdit {
  value: unknown
  /** The saved value that it began from. */
  base: unknown
  /** An older draft that gave its place to this text, until its writer uses or discards it. */
  earlier?: unknown
}

export interface FieldVersions {
  /** What stands in the field. */
  shown: unknown
  /** What else there is: a value saved elsewhere since the writer began, or a draft that is older than it. */
  other?: { value: unknown; isNewer: boolean }
}

/** Space at the end means nothing, at the beginning it may make code. */
export const isSame = (a: unknown, b: unknown) => JSON.stringify(trimmed(a)) === JSON.stringify(trimmed(b))

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trimEnd() : value)

/**
 * A field shows its draft as long as the saved value is the one that the draft began from. After that it shows
 * the newer value and offers the draft, unless somebody is writing in it.
 */
export function fieldVersions(
  saved: unknown,
  edit: FieldEdit | undefined,
  isBeingWritten: boolean,
): FieldVersions {
  if (!edit) return { shown: saved }
  const { value, base, earlier } = edit
  const offer = (draft: unknown) =>
    draft && !isSame(draft, saved) ? { value: draft, isNewer: false } : undefined
  if (isSame(value, saved)) return { shown: value, other: offer(earlier) }
  if (isSame(value, base)) return { shown: saved, other: offer(earlier) }
  if (isSame(base, saved)) return { shown: value, other: offer(earlier) }
  if (Array.isArray(saved) && Array.isArray(base) && Array.isArray(value))
    return { shown: withListChange(saved, base, value) }
  if (isBeingWritten) return { shown: value, other: { value: saved, isNewer: true } }
  return { shown: saved, other: offer(value) }
}

/** Adds and removes what was added to and removed from an older list. */
function withListChange(saved: unknown[], base: unknown[], changed: unknown[]) {
  const kept = saved.filter((item) => changed.includes(item) || !base.includes(item))
  return [...kept, ...changed.filter((item) => !base.includes(item) && !kept.includes(item))]
}
