import type { ServiceEvents } from '@api/events'
import { onScopeDispose, type Ref, ref, shallowRef, watch } from 'vue'
import { useRealtime } from '@/server-state/realtime/useRealtime'
import { useRealtimeListener } from '@/server-state/realtime/useRealtimeListener'
import { useAuthState } from '@/session/state/useAuthState'
import type { PresenceEvent } from '../transcript-rows/transcriptRows'
import { createTypingTracker } from './typingTracker'

/** A return within this time was a reload or a short disconnect. */
const RETURN_MS = 8_000

interface PresenceOptions {
  conversationId: Readonly<Ref<string | null>>
  /** The newest message's id, after which join and leave notes are placed. */
  tailMessageId: () => string | undefined
  memberCount: () => number
}

/** Who is present and typing in the open conversation, and whether it is being compacted. */
export function useConversationPresence({ conversationId, tailMessageId, memberCount }: PresenceOptions) {
  const { uid } = useAuthState()
  const { channel } = useRealtime()

  const presenceEvents = shallowRef<PresenceEvent[]>([])
  function note(
    action: PresenceEvent['action'],
    { userId, userName }: ServiceEvents['conversation:user_joined'],
    afterMessageId: string | undefined,
  ) {
    if (!afterMessageId) return
    // One note per user and message, or many short visits would push the messages away.
    const id = `${userId}:${afterMessageId}`
    const others = presenceEvents.value.filter((event) => event.id !== id)
    presenceEvents.value = [...others, { id, action, userName, afterMessageId }]
  }

  const departures = new Map<string, ReturnType<typeof setTimeout>>()
  /** Returns true if the user left only a moment ago. */
  function cancelDeparture(userId: string) {
    clearTimeout(departures.get(userId))
    return departures.delete(userId)
  }
  function forgetDepartures() {
    for (const userId of [...departures.keys()]) cancelDeparture(userId)
  }
  onScopeDispose(forgetDepartures)

  const isFromOther = (event: { conversationId: string; userId: string }) =>
    uid.value !== '' && event.conversationId === conversationId.value && event.userId !== uid.value
  useRealtimeListener('conversation:user_joined', (event) => {
    if (isFromOther(event) && !cancelDeparture(event.userId)) note('joined', event, tailMessageId())
  })
  useRealtimeListener('conversation:user_left', (event) => {
    if (!isFromOther(event)) return
    const { userId } = event
    cancelDeparture(userId)
    const afterMessageId = tailMessageId()
    const leave = () => {
      departures.delete(userId)
      note('left', event, afterMessageId)
    }
    departures.set(userId, setTimeout(leave, RETURN_MS))
  })

  const typingUsers = shallowRef<ReadonlyMap<string, string>>(new Map())
  const typing = createTypingTracker({
    context: () => ({
      conversationId: conversationId.value,
      currentUserId: uid.value || null,
      workspaceMemberCount: memberCount(),
    }),
    // Typing events are dropped while disconnected.
    emit: (event) => channel.emitVolatile('conversation:typing', event),
    onUsersChanged: (users) => {
      typingUsers.value = users
    },
  })
  useRealtimeListener('conversation:typing', typing.receive)
  useRealtimeListener('conversation:message', ({ conversationId: id, message }) => {
    if (id === conversationId.value && message.role === 'USER') typing.remove(message.userId)
  })
  onScopeDispose(typing.reset)

  const isCompacting = ref(false)
  const endCompaction = () => {
    isCompacting.value = false
  }
  useRealtimeListener('conversation:compaction_started', (event) => {
    if (event.conversationId === conversationId.value) isCompacting.value = true
  })
  useRealtimeListener('conversation:compaction_finished', (event) => {
    if (event.conversationId === conversationId.value) endCompaction()
  })
  // The end of the compaction itself may have been missed.
  useRealtimeListener('conversation:status_changed', (event) => {
    if (event.conversationId === conversationId.value && event.status === 'IDLE') endCompaction()
  })
  channel.on('disconnect', endCompaction)
  onScopeDispose(() => channel.off('disconnect', endCompaction))

  // Before any event of the next conversation is heard.
  watch(
    [conversationId, uid],
    () => {
      presenceEvents.value = []
      forgetDepartures()
      typing.reset()
      endCompaction()
    },
    { flush: 'sync' },
  )

  return { presenceEvents, typingUsers, notifyTyping: typing.notifyTyping, isCompacting }
}
