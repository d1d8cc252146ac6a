import { type Draft, isEmptyDraft } from './draftContent'

/** Where a text belongs. */
export interface Place {
  uid: string
  /** Or the name of a laboratory. Empty for a new chat while its workspace is unknown. */
  workspaceId: string
  /** `NEW_CHAT` if none has begun. */
  conversationId: string
  /** Of a correction: the sent question. */
  messageId?: string
}

/**
 * A text that its writer hasn't sent. It keeps its id wherever it goes. Neither queued nor kept, it stands in
 * a composer, or comes into one with its place.
 */
export interface UnsentText extends Draft {
  id: string
  place: Place
  /** The window that wrote or took it last. */
  windowId: string
  /** Set while it waits for a running answer. */
  queued?: {
    /** The page that sends it when its turn comes. In all others, and if null, it waits for "Send now". */
    sender: string | null
    modelId?: string
    reasoningEffort: string | null
  }
  /** Set while it stands in no place: others took that away, or another text needed it. */
  kept?: 'lost' | 'replaced'
  /** Of a kept text: the names of its workspace and conversation. */
  origin?: string[]
  writtenAt: number
}

export const NEW_CHAT = 'new'

export const isDraft = ({ kept, queued }: Pick<UnsentText, 'kept' | 'queued'>) => !kept && !queued

const isNew = ({ conversationId }: Place) => conversationId === NEW_CHAT

/** A conversation's workspace may be known late. For a new chat, another one is another place. */
export const isSamePlace = (a: Place, b: Place) =>
  a.uid === b.uid &&
  a.conversationId === b.conversationId &&
  a.messageId === b.messageId &&
  (!isNew(a) || a.workspaceId === b.workspaceId)

/**
 * The text that a window shows there. New chats and corrections are a window's own. In a conversation it
 * also shows another window's, until both write. `texts` begin with the newest.
 */
export function textAt(texts: readonly UnsentText[], place: Place, windowId: string) {
  const there = texts.filter((text) => isDraft(text) && isSamePlace(text.place, place))
  const isShared = !isNew(place) && !place.messageId
  return there.find((text) => text.windowId === windowId) ?? (isShared ? there[0] : undefined)
}

/** The changes that put a text into a window's composer. What stands there is kept. */
export function putInto(
  texts: readonly UnsentText[],
  text: UnsentText,
  place: Place,
  windowId: string,
): UnsentText[] {
  const present = textAt(texts, place, windowId)
  const placed: UnsentText = {
    ...text,
    place,
    windowId,
    kept: undefined,
    queued: undefined,
    origin: undefined,
  }
  return present && present.id !== text.id ? [placed, { ...present, kept: 'replaced' }] : [placed]
}

/** The changes when a place gets another name: a conversation its id, or a text's workspace is known. */
export function renamePlace(
  texts: readonly UnsentText[],
  from: Place,
  name: Partial<Pick<Place, 'workspaceId' | 'conversationId'>>,
  windowId: string,
): UnsentText[] {
  const own = texts.filter((text) => text.windowId === windowId)
  return texts
    .filter(({ place, kept }) => !kept && isSamePlace({ ...place, messageId: undefined }, from))
    .flatMap((text) => {
      const to = { ...text.place, ...name }
      if (own.includes(text) && isDraft(text)) return putInto(own, text, to, windowId)
      return isNew(from) ? [] : { ...text, place: to }
    })
}

/** What a text of a closed window becomes: this window's, or a kept one if its place is taken or unknown. */
export function inherit(texts: readonly UnsentText[], text: UnsentText, windowId: string): UnsentText {
  const others = texts.filter(({ id }) => id !== text.id)
  const isFree = text.place.workspaceId && !textAt(others, text.place, windowId)
  return isFree ? { ...text, windowId } : { ...text, kept: 'replaced' }
}

interface Writing {
  /** As the composer last read or wrote it. */
  seen: UnsentText
  content: Draft
  /** What is stored now. */
  stored: UnsentText | undefined
  windowId: string
}

/** The text as its composer stores it. It becomes another one if another window has changed or taken it. */
export function rewrite({ seen, content, stored, windowId }: Writing): UnsentText {
  const storedAt = stored?.writtenAt ?? 0
  const isOther = isTaken(seen, stored, windowId) || storedAt > seen.writtenAt
  const { id, place, kept, origin } = isOther || !stored ? seen : stored
  return {
    ...content,
    id: isOther ? crypto.randomUUID() : id,
    place,
    ...(kept && { kept, origin }),
    windowId,
    // Later than any other version, whatever the clock says.
    writtenAt: isEmptyDraft(content) ? 0 : Math.max(Date.now(), storedAt + 1, seen.writtenAt + 1),
  }
}

/** Whether the text that a composer shows has been sent, deleted or moved by another window. */
export const isTaken = (seen: UnsentText, stored: UnsentText | undefined, windowId: string) =>
  stored
    ? stored.kept === 'replaced' ||
      (stored.windowId !== windowId && !stored.kept && !isSamePlace(stored.place, seen.place))
    : seen.writtenAt > 0
