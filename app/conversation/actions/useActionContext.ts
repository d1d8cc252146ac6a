import { isClientError } from '@api/ClientError'
import { computed, type Ref, ref, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'

export interface ActionOptions {
  conversationId: Readonly<Ref<string | null>>
  /** Oldest first. */
  messages: Readonly<Ref<readonly ChatMessage[]>>
  isAnswering: Readonly<Ref<boolean>>
}

export type ActionContext = ReturnType<typeof useActionContext>

/** The open conversation, and the message on which each action was begun last. */
export function useActionContext({ conversationId, messages, isAnswering }: ActionOptions) {
  const { toast } = useHapticToast()
  const { data } = useConversationQuery(conversationId)
  const conversation = computed(() => (data.value?.id === conversationId.value ? data.value : undefined))
  const workspaceId = computed(() => conversation.value?.workspaceId ?? null)

  const running = {
    export: ref<string | null>(null),
    download: ref<string | null>(null),
    branch: ref<string | null>(null),
    turn: ref<string | null>(null),
    deletion: ref<string | null>(null),
  }
  watch(
    conversationId,
    () => {
      for (const messageId of Object.values(running)) messageId.value = null
    },
    { flush: 'sync' },
  )

  function tellFailure(error: unknown) {
    const isTooLarge = isClientError(error) && error.status === 413
    toast.error(isTooLarge ? translate('export-too-large') : errorText(error))
  }

  /** Returns false if the same action is already running for this message. */
  function run(
    action: keyof typeof running,
    messageId: string,
    work: () => Promise<unknown>,
    tell = tellFailure,
  ) {
    const current = running[action]
    if (current.value === messageId) return false
    current.value = messageId
    void work()
      .catch(tell)
      .finally(() => {
        if (current.value === messageId) current.value = null
      })
    return true
  }

  return { conversationId, messages, isAnswering, conversation, workspaceId, running, run, tellFailure }
}
