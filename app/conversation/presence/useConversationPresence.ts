import { onScopeDispose, type Ref, ref, shallowRef, watch } from 'vue'
import { useService } from '@/foundation/runtime/services'
import { applyConversationHistoryUpdate } from '@/server-state/conversations/conversationWriters'
import { useRealtime } from '@/server-state/realtime/useRealtime'
import { useAuthState } from '@/session/state/useAuthState'
import { useRealtimeListener } from '../page/useRealtimeListener'
import type { PresenceEvent } from '../transcript/transcriptRows'
import { createTypingTracker } from './typingTracker'

interface PresenceOptions {
  conversationId: Readonly<Ref<string | null>>
  /** The newest message: who comes or goes is noted after it. */
  tailMessageId: () => string | undefined
  memberCount: () => number
}

/** What the others do in the open conversation, and whether the service is summarising it. */
export function useConversationPresence({ conversationId, tailMessageId, memberCount }: PresenceOptions) {
  const { uid } = useAuthState()
  const { channel } = useRealtime()
  const queryClient = useService('$queryClient')
  const { conversation: store } = useService('$persistence')

  const presenceEvents = shallowRef<PresenceEvent[]>([])
  let count = 0
  const noteWho =
    (action: PresenceEvent['action']) =>
    (event: { conversationId: string; userId: string; userName: string }) => {
      const afterMessageId = tailMessageId()
      if (
        !uid.value ||
        !afterMessageId ||
        event.conversationId !== conversationId.value ||
        event.userId === uid.value
      )
        return
      const { userName } = event
      presenceEvents.value = [
        ...presenceEvents.value,
        { id: `conversation-presence:${++count}`, action, userName, afterMessageId },
      ]
    }
  useRealtimeListener('conversation:user_joined', noteWho('joined'))
  useRealtimeListener('conversation:user_left', noteWho('left'))

  const typingUsers = shallowRef<ReadonlyMap<string, string>>(new Map())
  const typing = createTypingTracker({
    context: () => ({
      conversationId: conversationId.value,
      currentUserId: uid.value || null,
      workspaceMemberCount: memberCount(),
    }),
    // A notice that can't leave now is worth nothing later.
    emit: (event) => channel.emitVolatile('conversation:typing', event),
    onUsersChanged: (users) => {
      typingUsers.value = users
    },
  })
  useRealtimeListener('conversation:typing', typing.receive)
  onScopeDispose(typing.reset)

  const isCompacting = ref(false)
  const endCompaction = () => {
    isCompacting.value = false
  }
  useRealtimeListener('conversation:compaction_started', (event) => {
    if (event.conversationId === conversationId.value) isCompacting.value = true
  })
  useRealtimeListener('conversation:compaction_finished', (event) => {
    if (event.conversationId !== conversationId.value) return
    endCompaction()
    const { outcome, history } = event
    if (outcome !== 'completed' || !history || !uid.value) return
    void applyConversationHistoryUpdate(
      queryClient,
      uid.value,
      { conversationId: event.conversationId, history },
      store,
    )
  })
  channel.on('disconnect', endCompaction)
  onScopeDispose(() => channel.off('disconnect', endCompaction))

  // Before any event of the next conversation is heard.
  watch(
    [conversationId, uid],
    () => {
      presenceEvents.value = []
      typing.reset()
      endCompaction()
    },
    { flush: 'sync' },
  )

  return { presenceEvents, typingUsers, notifyTyping: typing.notifyTyping, isCompacting }
}
