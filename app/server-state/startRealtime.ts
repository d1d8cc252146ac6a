import type { Query, QueryClient } from '@tanstack/vue-query'
import { computed, ref } from 'vue'
import type { Router } from 'vue-router'
import { settledUidOf } from '../session/sessionSnapshot'
import { requireApiEndpoint } from '../shell/foundation/runtimeConfig'
import type { StartStep } from '../shell/foundation/StartStep'
import { provideService, useService } from '../shell/foundation/services'
import { untilLoaded } from '../shell/foundation/untilLoaded'
import { whenIdle } from '../shell/foundation/whenIdle'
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
  const connected = afterFirstReads(router, queryClient)
    .then(() => untilLoaded(() => import('./realtime/keepConnected')))
    .then(({ keepConnected }) => keepConnected(channel, settledUid, options))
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

/** The connection brings what changes later. What stands already is read and shown first, unless that takes long. */
async function afterFirstReads(router: Router, queryClient: QueryClient) {
  await new Promise<void>((resolve) => {
    const stop = router.afterEach(() => {
      stop()
      resolve()
    })
  })
  const latest = Date.now() + 3_000
  const isFirst = ({ state }: Query) => state.data === undefined
  do await whenIdle()
  while (queryClient.isFetching({ predicate: isFirst }) && Date.now() < latest)
}
