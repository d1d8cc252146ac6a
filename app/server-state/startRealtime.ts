import { computed, ref } from 'vue'
import { settledUidOf } from '../session/sessionSnapshot'
import { requireApiEndpoint } from '../shell/foundation/runtimeConfig'
import type { StartStep } from '../shell/foundation/StartStep'
import { provideService, useService } from '../shell/foundation/services'
import { untilLoaded } from '../shell/foundation/untilLoaded'
import { createAccessLossReconciler } from './accessLossReconciler'
import { createRealtimeNotices } from './notices/realtimeNotices'
import { composeRealtimeHandlers } from './realtime/composeRealtimeHandlers'
import { createRealtimeChannel } from './realtime/realtimeChannel'
import { confirmStoredMessages } from './sending/confirmStoredMessages'
import { useConversationStreamRuntime } from './useConversationStreamRuntime'
import { useMessageSendState } from './useMessageSendState'

export const startRealtime: StartStep = ({ app, router }) => {
  const tokens = useService('$accessTokenManager')
  const queryClient = useService('$queryClient')
  const session = useService('$session')
  const settledUid = computed(() => settledUidOf(session.value))
  const persistence = useService('$persistence')
  const accessLoss = createAccessLossReconciler({
    queryClient,
    persistence,
    leaveConversation: () => void router.push('/chat'),
  })
  provideService('$accessLossReconciler', accessLoss)
  const channel = createRealtimeChannel()
  const messageSends = useMessageSendState()

  const noticeTarget = ref<string | null>(null)
  const roomTarget = ref<string | null>(null)
  const notices = createRealtimeNotices({ shownConversationId: noticeTarget, settledUid })
  const handlers = composeRealtimeHandlers({
    source: channel,
    settledUid,
    activeConversationId: roomTarget,
    queryClient,
    persistence,
    messageSends,
    streams: useConversationStreamRuntime(),
    accessLoss,
    notices,
  })
  confirmStoredMessages(queryClient, messageSends)

  const options = {
    endpoint: requireApiEndpoint(),
    getToken: (options: { forceRefresh: boolean }) => tokens.getToken(options),
  }
  // Not part of what the first page waits for, yet soon: what was read before the connection is read again.
  const connected = untilLoaded(() => import('./realtime/keepConnected')).then(({ keepConnected }) =>
    keepConnected(channel, settledUid, options),
  )
  app.onUnmount(() => {
    handlers.dispose()
    notices.dispose()
    void connected.then((disconnect) => disconnect())
  })

  provideService('$realtime', {
    channel,
    setActiveConversation(conversationId, { room = true } = {}) {
      noticeTarget.value = conversationId
      roomTarget.value = room ? conversationId : null
    },
  })
}
