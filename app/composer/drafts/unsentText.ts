import { id, listOf, number, record, text } from '@api/checks'
import { storedAttachment } from '@/server-state/sending/sendSnapshot'
import type { Draft } from './draftContent'
import type { Windows } from './thisWindow'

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
  /** 0 while there is nothing to store. */
  writtenAt: number
}

/** The fields without which a text can't be shown. */
export const storedText = record({
  id,
  place: record({ uid: id, workspaceId: text, conversationId: id }),
  windowId: text,
  files: listOf(storedAttachment),
  writtenAt: number,
})

export const NEW_CHAT = 'new'

export const isDraft = ({ kept, queued }: Pick<UnsentText, 'kept' | 'queued'>) => !kept && !queued

const isNew = ({ conversationId }: Place) => conversationId === NEW_CHAT

/** A conversation's workspace may be known late. For a new chat, another one is another place. */
export const isSamePlace = (a: Place, b: Place) =>
  a.uid === b.uid &&
  a.conversationId === b.conversationId &&
  a.messageId === b.messageId &&
  (!isNew(a) || a.workspaceId === b.workspaceId)

/** In conversations, windows show each other's texts until both write. New chats and corrections are a window's own. */
const isShared = (place: Place) => !isNew(place) && !place.messageId

/** The text that a window shows there. `texts` begin with the newest. */
export function textAt(texts: readonly UnsentText[], place: Place, windows: Windows) {
  const there = texts.filter((text) => isDraft(text) && isSamePlace(text.place, place))
  const own = windows.flatMap((id) => there.find(({ windowId }) => windowId === id) ?? [])
  return own[0] ?? (isShared(place) ? there[0] : undefined)
}

/**
 * What is listed above the composer that shows a text: kept texts, and those that closed windows have left
 * where another one stands.
 */
export function listedAt(texts: readonly UnsentText[], at: Place, shown: UnsentText, windows: Windows) {
  function isListed(text: UnsentText) {
    if (text.kept) return isNew(at) || text.place.conversationId === at.conversationId
    const isHere = isDraft(text) && isSamePlace({ ...text.place, messageId: undefined }, at)
    if (!isHere || !windows.includes(text.windowId)) return false
    return isSamePlace(text.place, shown.place) || textAt(texts, text.place, windows) !== text
  }
  return texts.filter((text) => text.id !== shown.id && isListed(text))
}

/** The changes that put a text into a window's composer. What stands there is kept. */
export function putInto(
  texts: readonly UnsentText[],
  text: UnsentText,
  place: Place,
  windows: Windows,
): UnsentText[] {
  const present = textAt(texts, place, windows)
  const placed: UnsentText = {
    ...text,
    place,
    windowId: windows[0],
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
  windows: Windows,
): UnsentText[] {
  return texts
    .filter(({ place }) => isSamePlace({ ...place, messageId: undefined }, from))
    .filter(({ windowId }) => isShared(from) || windows.includes(windowId))
    .flatMap((text) => {
      const to = { ...text.place, ...name }
      const ofWindow = texts.filter(({ windowId }) => windowId === text.windowId)
      return isDraft(text) ? putInto(ofWindow, text, to, [text.windowId]) : { ...text, place: to }
    })
}

/** Whether a text goes on standing in its place, whatever this or another window has done with it. */
export function stays(text: UnsentText, place: Place, windows: Windows) {
  if (text.kept) return text.kept === 'lost' && text.writtenAt > 0
  return windows.includes(text.windowId) || (isSamePlace(text.place, place) && isShared(place))
}
