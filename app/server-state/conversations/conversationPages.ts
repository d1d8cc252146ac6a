import type { Conversation, ConversationListPage } from '@api/records'
import type { InfiniteData } from '@tanstack/vue-query'

export type ConversationPages = InfiniteData<ConversationListPage, number>

export const CONVERSATIONS_PER_PAGE = 30

export const conversationPaging = {
  initialPageParam: 1,
  getNextPageParam: ({ totalPages }: ConversationListPage, _pages: unknown, page: number) =>
    page < totalPages ? page + 1 : undefined,
}

export function flattenConversationPages(data: ConversationPages | undefined): Conversation[] {
  return data?.pages.flatMap((page) => page.conversations) ?? []
}
