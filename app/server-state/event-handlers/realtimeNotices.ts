import type { ConversationStatusEvent, ServiceEvents } from '@api/events'
import { type Ref, watch } from 'vue'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { isAccessCode } from '../access/accessErrors'
import { useUnreadLedger } from '../conversations/useUnreadLedger'
import { createAnswerWatches } from '../notices/answerWatches'
import { showNotice } from '../notices/noticeBoard'
import { onConversationForgotten } from '../removal/forgotten'

interface Options {
  /** The conversation that the person is looking at. */
  shownConversationId: Readonly<Ref<string | null>>
  settledUid: Readonly<Ref<string | null>>
}

export type RealtimeNotices = ReturnType<typeof createRealtimeNotices>

// A deletion ends a running answer first.
onConversationForgotten(withdrawNotice)

function withdrawNotice(conversationId: string) {
  useUnreadLedger().markRead(conversationId)
  showNotice((board) => board.dismissAnswer(conversationId))
}

/** Turns realtime events into notices for the user. */
export function createRealtimeNotices({ shownConversationId, settledUid }: Options) {
  const haptics = useHaptics()
  const ledger = useUnreadLedger()
  const watches = createAnswerWatches()
  const isShown = (conversationId: string) => conversationId === shownConversationId.value
  let lastUid: string | null = null

  const stopWatching = [
    watch(shownConversationId, (conversationId) => {
      if (conversationId) withdrawNotice(conversationId)
    }),
    watch(
      settledUid,
      (uid) => {
        if (uid === null || uid === lastUid) return
        lastUid = uid
        watches.clear()
        ledger.clear()
      },
      { immediate: true },
    ),
  ]

  function announceFinishedAnswer(event: ConversationStatusEvent) {
    const { conversationId } = event
    const answer = watches.finished(event)
    if (!answer) return
    if (isShown(conversationId)) haptics.streamDone()
    else if (!answer.isSeen) {
      ledger.markUnread(conversationId)
      showNotice((board) => board.answerFinished(conversationId, answer.modelName))
    }
  }

  return {
    onSocketError({ message }: ServiceEvents['error']) {
      // `accessLoss` reports lost access itself.
      if (!isAccessCode(message)) showNotice((board) => board.serviceError(message))
    },
    onWorkspaceInvited: ({ invitationId }: ServiceEvents['workspace:invited']) =>
      showNotice((board) => board.workspaceInvitation(invitationId)),
    onConversationStatusChanged(event: ConversationStatusEvent) {
      if (event.status === 'IDLE') announceFinishedAnswer(event)
      else watches.answering(event)
    },
    onConversationStreamEnded({ conversationId }: ServiceEvents['conversation:stream_ended']) {
      if (isShown(conversationId)) watches.seen(conversationId)
    },
    onConversationStreamErrored({ conversationId }: ServiceEvents['conversation:stream_error']) {
      // Otherwise its end, reported next, would be announced as an answer.
      watches.seen(conversationId)
      if (isShown(conversationId)) return haptics.error()
      ledger.markUnread(conversationId)
      showNotice((board) => board.answerFailed(conversationId))
    },
    onConversationBrainUnlinked: ({ brainName, reason }: ServiceEvents['conversation:brain_unlinked']) =>
      showNotice((board) => board.brainDetached(brainName, reason === 'brain_deleted')),
    dispose() {
      for (const stop of stopWatching) stop()
    },
  }
}
