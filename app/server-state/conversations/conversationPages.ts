import type { Conversation, ConversationListPage } from '@api/records'
import type { InfiniteData } from '@tanstack/vue-query'

export type ConversationPages = InfiniteData<ConversationListPage, number>

export const CONVERSATIONS_PER_PAGE = 30

export const conversationPaging = {
  initialPageParam: 1,
  getNextPageParam: ({ totalPages }: ConversationListPage, _pages: unknown, page: number) =>
    page < totalPages ? page + 1 : undefined,
}

/** Numbered pages shift when a row is added: each id is listed once. */
export function flattenConversationPages(data: ConversationPages | undefined): Conversation[] {
  const rows = new Map<string, Conversation>()
  for (const row of data?.pages.flatMap((page) => page.conversations) ?? []) {
    if (!rows.has(row.id)) rows.set(row.id, row)
  }
  return [...rows.values()]
}

export function hasUnloadedPages(data: ConversationPages | undefined): boolean {
  const last = data?.pages.at(-1)
  return !!data && !!last && data.pages.length < last.totalPages
}
