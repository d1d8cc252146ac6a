import type { BrainEntry } from '@api/records'

export type EntryTexts = Pick<BrainEntry, 'title' | 'content'>

export interface EntryDraft extends EntryTexts {
  /** The version that editing began with. */
  base: Pick<BrainEntry, 'entryId' | 'title' | 'content'>
}

/** Only what the person has changed: a field they left alone must not overwrite what was saved meanwhile. */
export const changesOf = ({ base, title, content }: EntryDraft): Partial<EntryTexts> => ({
  ...(title !== base.title && { title: title.trim() }),
  ...(content !== base.content && { content }),
})

export const isChanged = (draft: EntryDraft) => Object.keys(changesOf(draft)).length > 0

export const canSave = (draft: EntryDraft) =>
  isChanged(draft) && !!draft.title.trim() && !!draft.content.trim()
