import { type Component, markRaw } from 'vue'
import { useRouter } from 'vue-router'
import { toast as cards } from 'vue-sonner'
import { translate } from '@/foundation/i18n/i18n'
import { CONVERSATION_ROUTES, type ConversationSurface } from '@/foundation/navigation/conversationRoutes'
import { maskPersonalInfo } from '@/foundation/preferences/useHidePersonalInfo'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import type { NoticeBoard } from '@/server-state/notices/noticeBoard'
import { onUserDeparture } from '@/session/state/userDeparture'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import ChatNewMessageToast from './ChatNewMessageToast.vue'
import WorkspaceInvitationToast from './WorkspaceInvitationToast.vue'

// They name files and conversations, and their buttons would act as the next person.
onUserDeparture(() => void cards.dismiss())

/** Shows notices as toasts. */
export function useNoticeToasts(): NoticeBoard {
  const { toast } = useHapticToast()
  const isMobile = useIsMobile()
  const router = useRouter()
  const { selectedConversationId } = useSelectedConversation()

  function position() {
    if (isMobile.value) return 'bottom-center'
    return document.documentElement.dir === 'rtl' ? 'top-left' : 'top-right'
  }

  /** The toast counts down and closes by itself. */
  const show = (id: string, component: Component, componentProps: Record<string, unknown>) =>
    cards.custom(markRaw(component), {
      id,
      componentProps,
      duration: Number.POSITIVE_INFINITY,
      position: position(),
    })
  const answerToast = (conversationId: string) => `conversation-finished-${conversationId}`

  return {
    answerFinished: (conversationId, modelName) =>
      show(answerToast(conversationId), ChatNewMessageToast, { conversationId, modelName }),
    answerFailed: (conversationId) =>
      show(answerToast(conversationId), ChatNewMessageToast, { conversationId, hasFailed: true }),
    dismissAnswer: (conversationId) => void cards.dismiss(answerToast(conversationId)),
    messageFailed({ conversationId: id, failure, snapshot }) {
      if (selectedConversationId.value === id) return
      const surface = snapshot.laboratory ? (snapshot.workspaceId as ConversationSurface) : 'chat'
      const name = CONVERSATION_ROUTES[surface]
      const open = () => router.push({ name, params: { id } })
      const isUncertain = failure?.kind === 'unknown'
      void toast.error(translate(isUncertain ? 'message-delivery-uncertain' : 'message-failed-to-send'), {
        action: { label: translate('open'), onClick: open },
      })
    },
    workspaceInvitation: (invitationId) =>
      show(`workspace-invitation-${invitationId}`, WorkspaceInvitationToast, { invitationId }),
    brainDetached(name, wasDeleted) {
      const text = translate(wasDeleted ? 'brain-detached-deleted' : 'brain-detached', { name })
      // One toast for all conversations that used a deleted Brain.
      void toast.info(text, { id: text, position: position() })
    },
    // One toast, since several events and requests may report the same loss.
    workspaceLost: (name) =>
      toast.error(translate('workspace-access-lost', { name: maskPersonalInfo(name) }), {
        id: 'access-lost',
      }),
    conversationLost: () => toast.error(translate('conversation-access-lost'), { id: 'access-lost' }),
    eventsMissing: () => toast.info(translate('live-events-missing'), { id: 'live-events-missing' }),
    serviceError: (message) => toast.error(message),
  }
}
