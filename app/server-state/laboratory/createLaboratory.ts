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
import { useAuthState } from '@/session/state/useAuthState'
import type { OptionalId } from '../cache/queryKeyParts'
import { readAgain } from '../cache/readAgain'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import {
  type ReactiveFlag,
  type ReactiveId,
  usePrivatePages,
  usePrivateQuery,
} from '../cache/usePrivateQuery'
import {
  CONVERSATIONS_PER_PAGE,
  type ConversationPages,
  conversationPaging,
  flattenConversationPages,
} from '../conversations/conversationPages'
import { flattenMessagePages, type MessageHistory } from '../messages/historyPages'
import { messageQueryKeys } from '../messages/messageQueryKeys'
import { isCopyOf, type SentMessage } from '../sending/isCopyOf'

interface Page {
  page: number
  limit: number
}

interface LaboratoryParts<AskRequest, Settings> {
  keys: Record<'lab' | 'settings' | 'conversations', (uid: OptionalId) => QueryKey>
  /** Used instead of a workspace id in message query keys. */
  historyScope: string
  /** The error code for a preset or model that is no longer offered. */
  outdatedSettingsCode: string
  requests: (api: OmbrixClient) => {
    initialize: () => Promise<Lab>
    ask: (request: AskRequest) => Promise<void>
    readLab: (call: CallOptions) => Promise<Lab>
    readSettings: (call: CallOptions) => Promise<Settings>
    readConversations: (page: Page, call: CallOptions) => Promise<ConversationListPage>
    readMessages: (conversationId: string, page: Page, call: CallOptions) => Promise<LabMessagePage>
  }
}

export type Laboratory = Omit<ReturnType<typeof createLaboratory>, 'useSettingsQuery' | 'useAskMutation'> & {
  /** The request also holds what was chosen in this lab. */
  useAskMutation: () => { mutateAsync: (request: never) => Promise<void> }
}

const MESSAGES_PER_PAGE = 20

/** Queries and mutations shared by Council and Agentic Research. */
export function createLaboratory<AskRequest, Settings>(parts: LaboratoryParts<AskRequest, Settings>) {
  const { keys, historyScope, outdatedSettingsCode, requests } = parts
  return {
    historyScope,

    /** Null until the person has set up the lab. */
    useLabQuery(enabled?: ReactiveFlag) {
      return usePrivateQuery<Lab | null>({ enabled }, (uid) => ({
        queryKey: keys.lab(uid),
        read: (api, call) => requests(api).readLab(call).catch(nullWhenMissing),
        staleMinutes: 5,
      }))
    },

    /** The presets of Council, or the models and limits of Research. */
    useSettingsQuery(enabled?: ReactiveFlag) {
      return usePrivateQuery<Settings>({ enabled }, (uid) => ({
        queryKey: keys.settings(uid),
        read: (api, call) => requests(api).readSettings(call),
      }))
    },

    useConversationsQuery(enabled?: ReactiveFlag) {
      return usePrivatePages<ConversationListPage, number>({ enabled }, (uid) => ({
        ...conversationPaging,
        queryKey: keys.conversations(uid),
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

    /** The conversations as they are cached. */
    useListedConversations() {
      const queryClient = useService('$queryClient')
      const { uid } = useAuthState()
      return () => {
        const pages = queryClient.getQueryData<ConversationPages>(keys.conversations(uid.value))
        return pages && flattenConversationPages(pages)
      }
    },

    /** Finds the conversation that a first question has begun, if its event was lost. */
    useConversationFinder() {
      const api = useService('$api')
      const queryClient = useService('$queryClient')
      return async (sent: SentMessage) => {
        const queryKey = keys.conversations(sent.uid)
        await readAgain(queryClient, { queryKey, refetchType: 'all' })
        const listed = flattenConversationPages(queryClient.getQueryData<ConversationPages>(queryKey))
        for (const { id, createdAt } of listed) {
          if (sent.after === null || createdAt <= sent.after) continue
          const page = { page: 1, limit: MESSAGES_PER_PAGE }
          const { messages } = await requests(api).readMessages(id, page, {})
          if (messages[0] && isCopyOf(sent, messages[0])) return id
        }
      }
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

    useAskMutation() {
      const queryClient = useService('$queryClient')
      const { uid } = useAuthState()
      return usePrivateMutation<AskRequest>({
        async request(api, request) {
          try {
            await requests(api).ask(request)
          } catch (error) {
            const isOutdated = isClientError(error) && error.message === outdatedSettingsCode
            if (isOutdated) void queryClient.invalidateQueries({ queryKey: keys.settings(uid.value) })
            throw error
          }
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
