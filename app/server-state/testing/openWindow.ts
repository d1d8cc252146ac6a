import type { MessageHistoryPage } from '@api/records'
import { InfiniteQueryObserver, QueryClient, QueryObserver } from '@tanstack/vue-query'
import { onTestFinished } from 'vitest'
import { ref } from 'vue'
import type { startTestService } from '../../../service/testing/startTestService'
import { createAccessLossReconciler } from '../access/accessLossReconciler'
import { changeJournalOf } from '../cache/changeJournal'
import { composeRealtimeHandlers } from '../event-handlers/composeRealtimeHandlers'
import { createRealtimeNotices } from '../event-handlers/realtimeNotices'
import { flattenMessagePages, type MessageHistory } from '../messages/historyPages'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { createRealtimeConnectionController } from '../realtime/connectionController'
import { createRealtimeSocket } from '../realtime/realtimeSocket'
import { adoptArrivedConversations } from '../sending/adoptArrivedConversations'
import { assembleTranscriptMessages } from '../sending/assembleTranscript'
import { composerStatusFor } from '../sending/composerStatus'
import { confirmStoredMessages } from '../sending/confirmStoredMessages'
import { newestKnown } from '../sending/isCopyOf'
import { runSendAttempt } from '../sending/runSendAttempt'
import { createMessageSendState } from '../sending/sendState'
import { createConversationStreamRuntime } from '../stream/streamRuntime'
import { snapshot } from './records'

/** The app's server state without components, connected to a running service. */
export function openWindow(
  service: Awaited<ReturnType<typeof startTestService>>,
  uid: string,
  workspaceId: string,
  sends = createMessageSendState(),
) {
  const api = service.as(uid)
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  changeJournalOf(queryClient)
  const streams = createConversationStreamRuntime({ extractReasoning: () => [] })
  const open = ref<string | null>(null)
  const connection = createRealtimeSocket({ endpoint: service.origin, getToken: async () => uid })
  const handlers = composeRealtimeHandlers({
    source: connection.socket,
    api,
    settledUid: ref(uid),
    activeConversationId: open,
    queryClient,
    messageSends: sends,
    streams,
    accessLoss: createAccessLossReconciler({ queryClient, leaveConversation: () => {} }),
    notices: createRealtimeNotices({ shownConversationId: open, settledUid: ref(uid) }),
  })
  const controller = createRealtimeConnectionController(connection)
  confirmStoredMessages(queryClient, sends)
  adoptArrivedConversations({ api, queryClient, sends })
  controller.onSettledUid(uid)
  onTestFinished(() => {
    handlers.dispose()
    controller.dispose()
    queryClient.clear()
  })

  /** Observes the queries of the chat page. */
  function show(conversationId: string) {
    open.value = conversationId
    const history = new InfiniteQueryObserver<
      MessageHistoryPage,
      Error,
      MessageHistory,
      readonly unknown[],
      string | null
    >(queryClient, {
      queryKey: messageQueryKeys.history(uid, workspaceId, conversationId),
      queryFn: ({ pageParam }) =>
        api.getMessages(workspaceId, conversationId, { cursor: pageParam ?? undefined, limit: 30 }),
      initialPageParam: null,
      getNextPageParam: ({ nextCursor }) => nextCursor,
    })
    onTestFinished(history.subscribe(() => {}))
    const detail = new QueryObserver(queryClient, {
      queryKey: conversationQueryKeys.detail(uid, conversationId),
      queryFn: () => api.getSingleConversation(conversationId),
    })
    onTestFinished(detail.subscribe(() => {}))
  }

  return {
    api,
    queryClient,
    sends,
    connection,
    show,
    ask(content: string, conversationId: string | null = null) {
      const message = snapshot({ workspaceId, conversationId, content, askFrom: 'AUTO' })
      const after = newestKnown(queryClient, uid, message)
      const operation = sends.lifecycle.begin({ ...message, after })
      void runSendAttempt({ api, queryClient, sends }, operation)
      return operation
    },
    transcript(conversationId: string) {
      const history = queryClient.getQueryData<MessageHistory>(
        messageQueryKeys.history(uid, workspaceId, conversationId),
      )
      const assembled = assembleTranscriptMessages({
        serverMessages: flattenMessagePages(history),
        operations: sends.lifecycle.list(),
        acknowledged: sends.acknowledgedMessages,
        conversationId,
        viewerUid: uid,
      })
      return streams.present(assembled)
    },
    status(conversationId: string) {
      const detail = queryClient.getQueryData<{ status: 'IDLE' }>(
        conversationQueryKeys.detail(uid, conversationId),
      )
      return composerStatusFor(sends.lifecycle.list(), conversationId, detail?.status)
    },
  }
}
