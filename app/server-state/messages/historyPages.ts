import type { Message, MessageHistoryPage } from '@api/records'
import { type InfiniteData, replaceEqualDeep } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import { mergeMessageCopies } from './mergeMessages'

/** Page 0 holds the newest messages; within a page the oldest stands first. */
export type MessageHistory = InfiniteData<MessageHistoryPage, string | null>

const flatten = memoizeByObject(({ pages }: MessageHistory) =>
  pages.toReversed().flatMap(({ messages }) => messages),
)

/** Oldest first. Returns the same array for the same history. */
export const flattenMessagePages = (history: MessageHistory | undefined): Message[] =>
  history ? flatten(history) : []

export function findLastAssistantModel(
  messages: readonly Message[],
): { found: false } | { found: true; modelName: string | null } {
  const answer = messages.findLast((message) => message.role === 'ASSISTANT')
  return answer
    ? { found: true, modelName: answer.modelName?.trim() ? answer.modelName : null }
    : { found: false }
}

export function newHistory(messages: readonly Message[]): MessageHistory {
  return { pages: [{ messages: inTimeOrder(messages), nextCursor: null }], pageParams: [null] }
}

/** Merges known messages in place and inserts new ones into the newest page by time. */
export function mergeMessagesIntoHistory(
  history: MessageHistory,
  messages: readonly Message[],
): MessageHistory {
  if (!history.pages.length) return newHistory(messages)
  const fresh = new Map(messages.map((message) => [message.id, message]))
  const known = new Set<string>()
  const [newest, ...older] = history.pages.map((page) => {
    if (!page.messages.some(({ id }) => fresh.has(id) || known.has(id))) return page
    const kept = page.messages.filter(({ id }) => !known.has(id))
    return {
      ...page,
      messages: kept.map((message) => {
        const copy = fresh.get(message.id)
        if (!copy) return message
        fresh.delete(message.id)
        known.add(message.id)
        return mergeMessageCopies(message, copy)
      }),
    }
  })
  const first = fresh.size
    ? { ...newest!, messages: inTimeOrder([...newest!.messages, ...fresh.values()]) }
    : newest!
  return { ...history, pages: [first, ...older] }
}

/**
 * Replaces the cached messages that a refetched newest page covers. Older pages are kept, unless there
 * would be a gap. Undefined if they hold an unfinished answer, whose result this page doesn't contain.
 */
export function renewNewestPage(
  history: MessageHistory,
  page: MessageHistoryPage,
): MessageHistory | undefined {
  const known = flattenMessagePages(history)
  const start = known.findIndex(({ id }) => id === page.messages[0]?.id)
  if (!page.nextCursor || start < 0) return { pages: [page], pageParams: [null] }
  const fetched = new Set(page.messages.map(({ id }) => id))
  const older = new Set(known.slice(0, start).filter(({ id }) => !fetched.has(id)))
  if ([...older].some(({ status }) => status === 'PENDING')) return undefined
  const pages = history.pages.map((old) => ({
    ...old,
    messages: old.messages.filter((message) => older.has(message)),
  }))
  // Unchanged messages stay the same objects, so that their rows aren't drawn again.
  const cached = new Map(known.map((message) => [message.id, message]))
  pages[0]!.messages.push(
    ...page.messages.map((message) => replaceEqualDeep(cached.get(message.id), message)),
  )
  return { ...history, pages }
}

/** Whether the page goes back at least as far as the history. */
export function reachesOldestMessage(history: MessageHistory, page: MessageHistoryPage): boolean {
  const [known] = flattenMessagePages(history)
  const [read] = page.messages
  return !known || (!!read && !isLater(read, known))
}

export interface RemovedMessage {
  pageIndex: number
  message: Message
}

export function removeMessages(history: MessageHistory, ids: ReadonlySet<string>) {
  const removed = history.pages.flatMap(({ messages }, pageIndex) =>
    messages.filter(({ id }) => ids.has(id)).map((message): RemovedMessage => ({ pageIndex, message })),
  )
  const touched = new Set(removed.map(({ pageIndex }) => pageIndex))
  const pages = history.pages.map((page, index) =>
    touched.has(index) ? { ...page, messages: page.messages.filter(({ id }) => !ids.has(id)) } : page,
  )
  return { history: removed.length ? { ...history, pages } : history, removed }
}

export function restoreMessages(history: MessageHistory, removed: readonly RemovedMessage[]): MessageHistory {
  const present = new Set(history.pages.flatMap(({ messages }) => messages.map(({ id }) => id)))
  const missing = removed.filter(({ message }) => !present.has(message.id))
  const pages = history.pages.map((page, index) => {
    const back = missing.filter(({ pageIndex }) => Math.min(pageIndex, history.pages.length - 1) === index)
    return back.length
      ? { ...page, messages: inTimeOrder([...page.messages, ...back.map(({ message }) => message)]) }
      : page
  })
  return { ...history, pages }
}

/** Replaces messages one by one; pages without a change stay the same objects. */
export function mapMessages(history: MessageHistory, change: (message: Message) => Message): MessageHistory {
  const pages = history.pages.map((page) => {
    const messages = page.messages.map(change)
    return messages.some((message, index) => message !== page.messages[index]) ? { ...page, messages } : page
  })
  return pages.some((page, index) => page !== history.pages[index]) ? { ...history, pages } : history
}

/** Messages of the same time keep their order, but no answer stands before its question. */
function inTimeOrder(messages: readonly Message[]): Message[] {
  const sorted: Message[] = []
  for (const message of messages) {
    const isAnswer = (other: Message) => other.role === 'ASSISTANT' && other.replyTo === message.id
    const before = sorted.findLastIndex((other) => !isLater(other, message) && !isAnswer(other))
    sorted.splice(before + 1, 0, message)
  }
  return sorted
}

const isLater = (a: Message, b: Message) => Date.parse(a.createdAt) > Date.parse(b.createdAt)
