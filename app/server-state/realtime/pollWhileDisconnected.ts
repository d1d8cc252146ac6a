import type { Conversation } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { promiseTimeout } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import { readAgain } from '../cache/readAgain'
import { type ConversationData, rowsOf } from '../conversations/conversationCopies'
import { showNotice } from '../notices/noticeBoard'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'

interface Options {
  isConnected: Readonly<Ref<boolean>>
  settledUid: Readonly<Ref<string | null>>
  queryClient: QueryClient
}

const INTERVAL_MS = 5_000
/** Without a running answer on screen, only every sixth round reads. */
const REST = 6

const isRunning = ({ status }: Conversation) => status !== 'IDLE'

/** Some networks block WebSockets. Conversations and their lists are then polled. */
export function pollWhileDisconnected({ isConnected, settledUid, queryClient }: Options) {
  const findRunning = (uid: string) =>
    queryClient
      .getQueryCache()
      .findAll({ type: 'active', queryKey: conversationQueryKeys.byUser(uid) })
      .find(({ state }) => state.data && rowsOf(state.data as ConversationData).some(isRunning))

  async function read(uid: string, isOver: () => boolean) {
    let isTold = false
    for (let round = 1; ; round++) {
      await promiseTimeout(INTERVAL_MS)
      if (isOver()) return
      const running = findRunning(uid)
      if (document.hidden || (!running && round % REST)) continue
      const startedAt = Date.now()
      const keys = [conversationQueryKeys.byUser(uid), messageQueryKeys.byUser(uid)]
      await Promise.all(keys.map((queryKey) => readAgain(queryClient, { queryKey })))
      // The first round may only be a short disconnect.
      if (isTold || round < 2 || !running || isOver() || running.state.dataUpdatedAt < startedAt) continue
      isTold = true
      showNotice((board) => board.eventsMissing())
    }
  }

  return watch(
    [isConnected, settledUid],
    ([connected, uid], _, onCleanup) => {
      if (connected || !uid) return
      let isOver = false
      onCleanup(() => {
        isOver = true
      })
      void read(uid, () => isOver)
    },
    { immediate: true },
  )
}
