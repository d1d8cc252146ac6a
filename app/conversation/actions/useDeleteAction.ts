import { translate } from '@/foundation/i18n/i18n'
import { useDeleteMessageMutation } from '@/server-state/message-mutations/messageMutations'
import { useAuthState } from '@/session/state/useAuthState'
import { announce } from '@/ui/status/announce'
import type { MessageActions } from '../message/messageActions'
import { isOwnComment } from './turnTargets'
import type { ActionContext } from './useActionContext'

/** Deletes the person's own comments. */
export function useDeleteAction({ conversationId, messages, running, run }: ActionContext) {
  const { uid } = useAuthState()
  const deletion = useDeleteMessageMutation()
  const canDeleteComment = (messageId: string) =>
    !running.turn.value && isOwnComment(messageId, { messages: messages.value, uid: uid.value })

  return {
    deletingMessageId: running.deletion,
    canDeleteComment,
    deleteComment(messageId, from = conversationId.value) {
      // Messages of other conversations can't be checked here. The row has done that before.
      if (!from || (from === conversationId.value && !canDeleteComment(messageId))) return false
      return run('deletion', messageId, async () => {
        await deletion.mutateAsync({ conversationId: from, messageId })
        announce(translate('comment-deleted'))
      })
    },
  } satisfies Partial<MessageActions>
}
