import { type Draft, isEmptyDraft } from './composerDrafts'

/** Where a text belongs. */
export interface TextPlace {
  uid: string
  /** Empty for a new chat if its workspace is unknown. */
  workspaceId: string
  /** Or the name of a page's new conversation. */
  conversationId: string
  /** Of a correction: the sent question. */
  messageId?: string
}

/** A text that its writer hasn't sent. It keeps its id wherever it goes. */
export interface StoredText extends Draft {
  id: string
  place: TextPlace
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

/** The conversation that doesn't exist yet. Other pages' begin with the same word. */
export const NEW_CHAT = 'new'

/** Stands for a workspace in the places of the laboratory's texts, which belong to none. */
export const LABORATORY = 'laboratory'

/** Whether it stands in a composer, or comes into one with its place. */
export const isDraft = ({ kept, queued }: Pick<StoredText, 'kept' | 'queued'>) => !kept && !queued

export const isNew = ({ conversationId }: Pick<TextPlace, 'conversationId'>) =>
  conversationId.startsWith(NEW_CHAT)

/** A conversation's workspace may be known late. For a new chat, another one is another place. */
export const isSamePlace = (a: TextPlace, b: TextPlace) =>
  a.uid === b.uid &&
  a.conversationId === b.conversationId &&
  a.messageId === b.messageId &&
  (!isNew(a) || a.workspaceId === b.workspaceId)

/**
 * The text that a window shows there. New chats and corrections are a window's own. In a conversation it
 * also shows another window's, until both write. `texts` begin with the newest.
 */
export function textAt(texts: readonly StoredText[], place: TextPlace, windowId: string) {
  const there = texts.filter((text) => isDraft(text) && isSamePlace(text.place, place))
  const isShared = !isNew(place) && !place.messageId
  return there.find((text) => text.windowId === windowId) ?? (isShared ? there[0] : undefined)
}

/** The changes that put a text into a window's composer. What stands there is kept. */
export function putInto(
  texts: readonly StoredText[],
  text: StoredText,
  place: TextPlace,
  windowId: string,
): StoredText[] {
  const present = textAt(texts, place, windowId)
  const placed: StoredText = {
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
export function moveTexts(
  texts: readonly StoredText[],
  from: TextPlace,
  name: Partial<Pick<TextPlace, 'workspaceId' | 'conversationId'>>,
  windowId: string,
): StoredText[] {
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
export function inherit(texts: readonly StoredText[], text: StoredText, windowId: string): StoredText {
  const others = texts.filter(({ id }) => id !== text.id)
  const isFree = text.place.workspaceId && !textAt(others, text.place, windowId)
  return isFree ? { ...text, windowId } : { ...text, kept: 'replaced' }
}

interface Writing {
  /** As the composer last read or wrote it. */
  seen: StoredText
  content: Draft
  /** What is stored now. */
  stored: StoredText | undefined
  windowId: string
}

/** The text as its composer stores it. It becomes another one if another window has changed or taken it. */
export function rewrite({ seen, content, stored, windowId }: Writing): StoredText {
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
export const isTaken = (seen: StoredText, stored: StoredText | undefined, windowId: string) =>
  stored
    ? stored.kept === 'replaced' ||
      (stored.windowId !== windowId && !stored.kept && !isSamePlace(stored.place, seen.place))
    : seen.writtenAt > 0
