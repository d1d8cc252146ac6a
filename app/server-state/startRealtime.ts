import { computed, ref, watch } from 'vue'
import { settledUidOf } from '../session/sessionSnapshot'
import { requireApiEndpoint } from '../shell/foundation/runtimeConfig'
import type { StartStep } from '../shell/foundation/StartStep'
import { provideService, useService } from '../shell/foundation/services'
import { createAccessLossReconciler } from './accessLossReconciler'
import { createRealtimeNotices } from './notices/realtimeNotices'
import { composeRealtimeHandlers } from './realtime/composeRealtimeHandlers'
import { createRealtimeConnectionController } from './realtime/connectionController'
import { createRealtimeSocket } from './realtime/realtimeSocket'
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
  const connection = createRealtimeSocket({
    endpoint: requireApiEndpoint(),
    getToken: (options) => tokens.getToken(options),
  })
  const controller = createRealtimeConnectionController(connection)
  const messageSends = useMessageSendState()

  const noticeTarget = ref<string | null>(null)
  const roomTarget = ref<string | null>(null)
  const notices = createRealtimeNotices({ shownConversationId: noticeTarget, settledUid })
  const handlers = composeRealtimeHandlers({
    source: connection.socket,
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

  // Every handler is in place before the first connection can open.
  const stopWatching = watch(settledUid, controller.onSettledUid, { immediate: true, flush: 'sync' })
  app.onUnmount(() => {
    stopWatching()
    handlers.dispose()
    notices.dispose()
    controller.dispose()
  })

  provideService('$realtime', {
    socket: connection.socket,
    status: connection.status,
    setActiveConversation(conversationId, { room = true } = {}) {
      noticeTarget.value = conversationId
      roomTarget.value = room ? conversationId : null
    },
  })
}
