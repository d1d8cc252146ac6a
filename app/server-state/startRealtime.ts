import { promiseTimeout } from '@vueuse/core'
import { computed, ref } from 'vue'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { newConversationRoute } from '@/foundation/navigation/conversationRoutes'
import { requireApiEndpoint } from '@/foundation/runtime/runtimeConfig'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { provideService, useService } from '@/foundation/runtime/services'
import { settledUidOf } from '@/session/state/sessionSnapshot'
import { createAccessLossReconciler } from './access/accessLossReconciler'
import { composeRealtimeHandlers } from './event-handlers/composeRealtimeHandlers'
import { createRealtimeNotices } from './event-handlers/realtimeNotices'
import { readConversationAhead } from './messages/readConversationAhead'
import { pollWhileDisconnected } from './realtime/pollWhileDisconnected'
import { createRealtimeChannel } from './realtime/realtimeChannel'
import { adoptArrivedConversations } from './sending/adoptArrivedConversations'
import { announceFailures } from './sending/announceFailures'
import { confirmStoredMessages } from './sending/confirmStoredMessages'
import { resendWhenIdle } from './sending/resendWhenIdle'
import { useMessageSendState } from './sending/useMessageSendState'
import { useConversationStreamRuntime } from './stream/useConversationStreamRuntime'

const HANDSHAKE_PATIENCE_MS = 1_500
const PATIENCE_MS = 200

export const startRealtime: StartStep = ({ app, router }) => {
  const tokens = useService('$accessTokenManager')
  const messagesRead = readConversationAhead(router)
  const queryClient = useService('$queryClient')
  const session = useService('$session')
  const settledUid = computed(() => settledUidOf(session.value))
  const accessLoss = createAccessLossReconciler({
    queryClient,
    leaveConversation: () => {
      const route = router.currentRoute.value
      void router.replace({ ...newConversationRoute(route), hash: route.hash })
    },
  })
  provideService('$accessLossReconciler', accessLoss)
  const channel = createRealtimeChannel()
  const messageSends = useMessageSendState()

  const noticeTarget = ref<string | null>(null)
  const roomTarget = ref<string | null>(null)
  const notices = createRealtimeNotices({ shownConversationId: noticeTarget, settledUid })
  const handlers = composeRealtimeHandlers({
    source: channel,
    api: useService('$api'),
    settledUid,
    activeConversationId: roomTarget,
    shownConversationId: noticeTarget,
    queryClient,
    messageSends,
    streams: useConversationStreamRuntime(),
    accessLoss,
    notices,
  })
  const stopReading = pollWhileDisconnected({
    isConnected: computed(() => channel.status.value === 'connected'),
    settledUid,
    queryClient,
  })
  confirmStoredMessages(queryClient, messageSends)
  const sending = { api: useService('$api'), queryClient, sends: messageSends }
  adoptArrivedConversations(sending)
  resendWhenIdle(sending)
  announceFailures(messageSends)
  const firstHandshake = new Promise<void>((resolve) => {
    // In the next task, after the handshake's refetches have replaced the waiting ones.
    channel.on('handshake', () => setTimeout(resolve))
    setTimeout(resolve, HANDSHAKE_PATIENCE_MS)
  })

  const options = {
    endpoint: requireApiEndpoint(),
    getToken: (options: { forceRefresh: boolean }) => tokens.getToken(options),
  }
  // What was read before the connection is read again, so it opens before the page is drawn.
  const connected = loadWithRetry(() => import('./realtime/keepConnected')).then(({ keepConnected }) =>
    keepConnected(channel, settledUid, options),
  )
  app.onUnmount(() => {
    handlers.dispose()
    notices.dispose()
    stopReading()
    void connected.then((disconnect) => disconnect())
  })

  provideService('$realtime', {
    channel,
    firstHandshake,
    setActiveConversation(conversationId, { room = true } = {}) {
      noticeTarget.value = conversationId
      roomTarget.value = room ? conversationId : null
    },
  })
  // With a stored copy, the page begins with its messages instead of placeholders.
  const ready = Promise.all([connected, messagesRead]).then(() => {})
  return Promise.race([ready, promiseTimeout(PATIENCE_MS)])
}
