import { brainListPage } from '@api/recordSchemas'
import type {
  Brain,
  BrainEntry,
  BrainEntrySearchResult,
  BrainGraph,
  BrainListPage,
  ConversationBrainAttachment,
} from '@api/records'
import { type MaybeRefOrGetter, toValue } from 'vue'
import {
  type ReactiveFlag,
  type ReactiveId,
  usePrivatePages,
  usePrivateQuery,
} from '../cache/usePrivateQuery'
import { toCanonicalConversationId } from '../conversations/conversationIds'
import { brainQueryKeys } from '../query-keys/brainQueryKeys'

const BRAINS_PER_PAGE = 100
export const MOST_FOUND_ENTRIES = 10

/** The Brains of a workspace. */
export function useBrainListQuery(workspaceId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivatePages<BrainListPage, number>({ of: workspaceId, enabled }, (uid, id) => ({
    queryKey: brainQueryKeys.list(uid, id),
    follows: ['brain'],
    read: (api, page, call) => api.list(id, { page, limit: BRAINS_PER_PAGE }, call),
    initialPageParam: 1,
    getNextPageParam: ({ hasNextPage }, _pages, page) => (hasNextPage ? page + 1 : undefined),
    countAll: ({ total }) => total,
    store: { in: 'brain', as: brainListPage },
  }))
}

export function useBrainQuery(brainId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<Brain>({ of: brainId, enabled }, (uid, id) => ({
    queryKey: brainQueryKeys.detail(uid, id),
    follows: ['brain', 'brain-entry', 'brain-attachment', 'workspace'],
    read: (api, call) => api.getBrain(id, call),
  }))
}

export function useBrainGraphQuery(brainId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<BrainGraph>({ of: brainId, enabled }, (uid, id) => ({
    queryKey: brainQueryKeys.graph(uid, id),
    follows: ['brain-entry', 'workspace'],
    read: (api, call) => api.getGraph(id, call),
  }))
}

export function useBrainEntryQuery(entryId: ReactiveId, enabled?: ReactiveFlag) {
  return usePrivateQuery<BrainEntry>({ of: entryId, enabled }, (uid, id) => ({
    queryKey: brainQueryKeys.entry(uid, id),
    follows: ['brain-entry', 'conversation'],
    read: (api, call) => api.getEntry(id, call),
  }))
}

/** Entries that mean something like the text. */
export function useBrainEntrySearchQuery(
  brainId: ReactiveId,
  text: MaybeRefOrGetter<string | undefined>,
  enabled?: ReactiveFlag,
) {
  return usePrivateQuery<BrainEntrySearchResult>({ of: brainId, enabled }, (uid, id) => {
    const query = (toValue(text) ?? '').trim()
    return {
      queryKey: brainQueryKeys.entrySearch(uid, id, query),
      follows: ['brain-entry'],
      read: (api, call) => api.searchEntries(id, { query, limit: MOST_FOUND_ENTRIES }, call),
      enabled: query !== '',
    }
  })
}

/** The Brain that a conversation uses; null when there is none. */
export function useConversationBrainQuery(conversationId: ReactiveId, enabled?: ReactiveFlag) {
  const canonicalId = () => toCanonicalConversationId(toValue(conversationId))
  return usePrivateQuery<ConversationBrainAttachment | null>({ of: canonicalId, enabled }, (uid, id) => ({
    queryKey: brainQueryKeys.attachment(uid, id),
    follows: ['brain-attachment'],
    read: (api, call) => api.getConversationBrain(id, call),
  }))
}
