import type { Conversation } from '@api/records'
import { hashKey, type QueryClient } from '@tanstack/vue-query'
import { fieldChange } from '../cache/fieldChange'
import { optimisticChange } from '../cache/optimisticChange'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { deletedRecordsOf } from '../removal/deletedRecords'
import {
  type ConversationData,
  cachedCopiesOf,
  findConversation,
  mapConversation,
  mayHoldConversation,
} from './conversationCopies'
import { type ConversationRows, conversationRemoval } from './conversationRemoval'

/** Changes fields in every cached copy of the conversation. */
export function optimisticConversationFields(
  queryClient: QueryClient,
  uid: string,
  conversationId: string,
  fields: Partial<Conversation>,
) {
  const change = fieldChange(fields, findCachedConversation(queryClient, uid, conversationId))
  return optimisticChange<ConversationData>(queryClient, {
    uid,
    conversationId,
    concerns: (queryKey) => mayHoldConversation(queryKey, uid, conversationId),
    apply: (data) => mapConversation(data, conversationId, change.apply),
    revert: (data) => mapConversation(data, conversationId, change.revert),
  })
}

/** Removes the conversation from lists and search results. A failure restores each row in its place. */
export function optimisticConversationRemoval(queryClient: QueryClient, uid: string, conversationId: string) {
  const places = new Map<string, Place>()
  const removal = conversationRemoval(uid, conversationId)
  return optimisticChange<ConversationRows>(queryClient, {
    ...removal,
    apply(data, queryKey) {
      const place = findPlace(data, conversationId)
      if (place) places.set(hashKey(queryKey), place)
      return removal.apply(data)
    },
    revert: (data, queryKey) =>
      deletedRecordsOf(queryClient).conversations.has(conversationId)
        ? data
        : putBack(data, places.get(hashKey(queryKey))),
  })
}

export function findCachedConversation(queryClient: QueryClient, uid: string, conversationId: string) {
  const detail = queryClient.getQueryData<Conversation>(conversationQueryKeys.detail(uid, conversationId))
  return detail ?? cachedCopiesOf(queryClient, uid, conversationId)[0]?.conversation
}

interface Place {
  page: number
  index: number
  row: Conversation
}

function findPlace(data: ConversationRows, conversationId: string): Place | undefined {
  const pages = Array.isArray(data) ? [data] : data.pages.map(({ conversations }) => conversations)
  const page = pages.findIndex((rows) => rows.some(({ id }) => id === conversationId))
  const index = pages[page]?.findIndex(({ id }) => id === conversationId) ?? -1
  const row = pages[page]?.[index]
  return row && { page, index, row }
}

function putBack(data: ConversationRows, place: Place | undefined) {
  if (!place || findConversation(data, place.row.id)) return data
  if (Array.isArray(data)) return data.toSpliced(place.index, 0, place.row)
  const position = Math.min(place.page, data.pages.length - 1)
  const pages = data.pages.map((page, index) =>
    index === position
      ? { ...page, conversations: page.conversations.toSpliced(place.index, 0, place.row) }
      : page,
  )
  return { ...data, pages }
}
