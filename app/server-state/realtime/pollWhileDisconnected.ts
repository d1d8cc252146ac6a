import type { Conversation } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { promiseTimeout } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import { readAgain } from '../cache/readAgain'
import { showNotice } from '../notices/noticeBoard'
import { conversationQueryKeys, parseConversationQueryKey } from '../query-keys/conversationQueryKeys'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'

interface Options {
  isConnected: Readonly<Ref<boolean>>
  settledUid: Readonly<Ref<string | null>>
  queryClient: QueryClient
}

const INTERVAL_MS = 5_000
/** Without a pending answer, only every sixth round reads the conversation. */
const REST = 6

/** Some networks block WebSockets. The open conversation is then polled. */
export function pollWhileDisconnected({ isConnected, settledUid, queryClient }: Options) {
  const findOpen = (uid: string) =>
    queryClient.getQueryCache().find<Conversation>({
      type: 'active',
      queryKey: conversationQueryKeys.byUser(uid),
      exact: false,
      predicate: ({ queryKey }) => parseConversationQueryKey(queryKey)?.kind === 'detail',
    })

  async function read(uid: string, isOver: () => boolean) {
    let isTold = false
    for (let round = 1; ; round++) {
      await promiseTimeout(INTERVAL_MS)
      if (isOver()) return
      const open = findOpen(uid)
      const isAwaited = (open?.state.data?.status ?? 'IDLE') !== 'IDLE'
      if (!open || document.hidden || (!isAwaited && round % REST)) continue
      const startedAt = Date.now()
      const keys = [conversationQueryKeys.byUser(uid), messageQueryKeys.byUser(uid)]
      await Promise.all(keys.map((queryKey) => readAgain(queryClient, { queryKey })))
      // The first round may only be a short disconnect.
      if (isTold || round < 2 || !isAwaited || isOver() || open.state.dataUpdatedAt < startedAt) continue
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
