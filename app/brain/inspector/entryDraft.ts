import { ENTRY_LIMITS } from '@api/entryLimits'
import type { BrainEntry } from '@api/records'

export type EntryTexts = Pick<BrainEntry, 'title' | 'content'>

export interface EntryDraft extends EntryTexts {
  /** The version that editing began with. */
  base: Pick<BrainEntry, 'entryId' | 'title' | 'content'>
}

/** Returns only changed fields, so that others' changes to the rest aren't overwritten. */
export const changesOf = ({ base, title, content }: EntryDraft): Partial<EntryTexts> => ({
  ...(title !== base.title && { title: title.trim() }),
  ...(content !== base.content && { content }),
})

export const isChanged = (draft: EntryDraft) => Object.keys(changesOf(draft)).length > 0

export function canSave(draft: EntryDraft) {
  const { title, content } = changesOf(draft)
  return (
    isChanged(draft) &&
    !!draft.title.trim() &&
    !!draft.content.trim() &&
    (title?.length ?? 0) <= ENTRY_LIMITS.title &&
    (content?.length ?? 0) <= ENTRY_LIMITS.content
  )
}
