import type { AttachmentConstraints } from '@api/records'
import { mergeAttachments, type TestedFile } from '../attachments/attachmentRules'

type Identified = TestedFile & { id: string }

export interface RangeChange<File> {
  mode: 'select' | 'deselect'
  changed: File[]
}

/** The rows from anchor to target, inclusive. Null if either isn't listed. */
export function rangeBetween<Row extends { id: string }>(
  rows: readonly Row[],
  anchorId: string | null,
  targetId: string | null,
): Row[] | null {
  const from = rows.findIndex(({ id }) => id === anchorId)
  const to = rows.findIndex(({ id }) => id === targetId)
  if (from < 0 || to < 0) return null
  return from <= to ? rows.slice(from, to + 1) : rows.slice(to, from + 1).reverse()
}

/** Selects or deselects a range like its anchor, skipping rejected files. */
export function changeOfRange<File extends Identified>(
  rules: AttachmentConstraints | null,
  selection: readonly File[],
  range: readonly File[],
): RangeChange<File> {
  const isSelected = ({ id }: File) => selection.some((file) => file.id === id)
  return range[0] && isSelected(range[0])
    ? { mode: 'select', changed: mergeAttachments(rules, selection, range).added }
    : { mode: 'deselect', changed: range.filter(isSelected) }
}

/**
 * Returns the ids that a refetched list shows to be deleted. One that was never listed may be another person's, in a
 * copied question. If the list has more pages, a missing file may have moved to the next page, unless a file after it is
 * still listed.
 */
export function deletedAmong(
  ids: readonly string[],
  { before, after, hasMore }: { before: readonly string[]; after: readonly string[]; hasMore: boolean },
): string[] {
  const covered = hasMore ? before.slice(0, before.findLastIndex((id) => after.includes(id)) + 1) : before
  return ids.filter((id) => covered.includes(id) && !after.includes(id))
}
