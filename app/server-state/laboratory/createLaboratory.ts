import { isClientError } from '@api/ClientError'
import type { CallOptions, OmbrixClient } from '@api/client'
import { messageHistoryPage } from '@api/recordSchemas'
import type {
  ConversationListPage,
  ConversationStatus,
  Lab,
  LabMessagePage,
  Message,
  MessageHistoryPage,
} from '@api/records'
import type { QueryKey } from '@tanstack/vue-query'
import { type MaybeRefOrGetter, toValue } from 'vue'
import { useService } from '@/foundation/runtime/services'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import {
  type ReactiveFlag,
  type ReactiveId,
  usePrivatePages,
  usePrivateQuery,
} from '../cache/usePrivateQuery'
import { CONVERSATIONS_PER_PAGE, conversationPaging } from '../conversations/conversationPages'
import { flattenMessagePages, type MessageHistory } from '../messages/historyPages'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import type { OptionalId } from '../query-keys/queryKeyParts'

interface Page {
  page: number
  limit: number
}

interface LaboratoryParts<Settings> {
  keys: Record<'lab' | 'settings' | 'conversations', (uid: OptionalId) => QueryKey>
  /** Used instead of a workspace id in message query keys. */
  historyScope: string
  requests: (api: OmbrixClient) => {
    initialize: () => Promise<Lab>
    readLab: (call: CallOptions) => Promise<Lab>
    readSettings: (call: CallOptions) => Promise<Settings>
    readConversations: (page: Page, call: CallOptions) => Promise<ConversationListPage>
    readMessages: (conversationId: string, page: Page, call: CallOptions) => Promise<LabMessagePage>
  }
}

export type Laboratory = Omit<ReturnType<typeof createLaboratory>, 'useSettingsQuery'>

const MESSAGES_PER_PAGE = 20

/** Queries and mutations shared by Council and Agentic Research. */
export function createLaboratory<Settings>(parts: LaboratoryParts<Settings>) {
  const { keys, historyScope, requests } = parts
  return {
    historyScope,

    /** Null until the person has set up the lab. */
    useLabQuery(enabled?: ReactiveFlag) {
      return usePrivateQuery<Lab | null>({ enabled }, (uid) => ({
        queryKey: keys.lab(uid),
        follows: ['lab'],
        read: (api, call) => requests(api).readLab(call).catch(nullWhenMissing),
        // There is no event when it is set up on another device.
        staleMinutes: 0,
      }))
    },

    /** The presets of Council, or the models and limits of Research. */
    useSettingsQuery(enabled?: ReactiveFlag) {
      return usePrivateQuery<Settings>({ enabled }, (uid) => ({
        queryKey: keys.settings(uid),
        follows: [],
        read: (api, call) => requests(api).readSettings(call),
      }))
    },

    useConversationsQuery(enabled?: ReactiveFlag) {
      return usePrivatePages<ConversationListPage, number>({ enabled }, (uid) => ({
        ...conversationPaging,
        queryKey: keys.conversations(uid),
        follows: ['lab'],
        read: (api, page, call) =>
          requests(api).readConversations({ page, limit: CONVERSATIONS_PER_PAGE }, call),
      }))
    },

    useConversationHistoryQuery(
      conversationId: ReactiveId,
      status: MaybeRefOrGetter<ConversationStatus | null | undefined>,
      enabled?: ReactiveFlag,
    ) {
      return usePrivatePages<MessageHistoryPage, string | null>(
        { of: conversationId, enabled },
        (uid, id) => ({
          queryKey: messageQueryKeys.history(uid, historyScope, id),
          follows: [],
          async read(api, cursor, call) {
            const page = cursor === null ? 1 : Number.parseInt(cursor, 10)
            const answer = await requests(api).readMessages(id, { page, limit: MESSAGES_PER_PAGE }, call)
            return {
              messages: answer.messages,
              nextCursor: page < answer.totalPages ? String(page + 1) : null,
            }
          },
          initialPageParam: null,
          getNextPageParam: ({ nextCursor }) => nextCursor,
          staleMinutes: ['BUSY', 'STREAMING'].includes(toValue(status) ?? '') ? 0 : 1,
          store: { in: 'message', as: messageHistoryPage },
        }),
      )
    },

    useInitializeMutation() {
      const queryClient = useService('$queryClient')
      return usePrivateMutation<void, Lab>({
        request: (api) => requests(api).initialize(),
        async succeed(uid, lab) {
          await queryClient.cancelQueries({ queryKey: keys.lab(uid) })
          queryClient.setQueryData(keys.lab(uid), lab)
        },
      })
    },
  }
}

/** A message may be in two pages if it moved between their requests. */
export function flattenLabHistory(history: MessageHistory | undefined): Message[] {
  const seen = new Set<string>()
  return flattenMessagePages(history).filter(({ id }) => !seen.has(id) && seen.add(id))
}

function nullWhenMissing(error: unknown) {
  if (isClientError(error) && error.status === 404) return null
  throw error
}
