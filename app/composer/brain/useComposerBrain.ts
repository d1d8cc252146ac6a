import type { Brain } from '@api/records'
import { useIsMutating } from '@tanstack/vue-query'
import { whenever } from '@vueuse/core'
import { computed, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useService } from '@/foundation/runtime/services'
import { brainErrorCode, isBrainNotFound } from '@/server-state/brain/brainErrors'
import {
  brainAttachmentMutationFilter,
  isDeletingBrain,
  useLinkBrainMutation,
  useUnlinkBrainMutation,
} from '@/server-state/brain/brainMutations'
import { useBrainQuery, useConversationBrainQuery } from '@/server-state/brain/brainQueries'
import { useWorkspaceBrains } from '@/server-state/brain/useWorkspaceBrains'
import { isSameConversation, toCanonicalConversationId } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { showNotice } from '@/server-state/notices/noticeBoard'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { explanationOf } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { chooseBrainForNewChat, newChatBrains } from './newChatBrains'

/** For a new chat, the choice is sent with the first message. In a conversation, it is saved at once. */
export function useComposerBrain({ enabled }: { enabled: () => boolean }) {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId: selectedId } = useSelectedConversation()
  const queryClient = useService('$queryClient')
  const { toast } = useHapticToast()
  const linking = useLinkBrainMutation()
  const unlinking = useUnlinkBrainMutation()

  const canonicalId = computed(() => toCanonicalConversationId(selectedId.value))
  const { data: link, refetch: readLinkAgain } = useConversationBrainQuery(canonicalId, enabled)
  const { operations } = useMessageSendOperations()
  const running = useIsMutating(() => brainAttachmentMutationFilter(canonicalId.value), queryClient)
  const isMutating = computed(() => enabled() && running.value > 0)

  const draftBrainId = computed(
    () => (enabled() && !selectedId.value && newChatBrains.value[currentWorkspaceId.value ?? '']) || null,
  )
  const brainId = computed(() => {
    if (!selectedId.value) return draftBrainId.value
    if (link.value !== undefined) return link.value?.brainId ?? null
    // The first question brings it. Until that has arrived, there is no link.
    const first = operations.value.find(
      ({ conversationId, snapshot }) =>
        !snapshot.conversationId && isSameConversation(conversationId, selectedId.value),
    )
    return first?.snapshot.brainId ?? null
  })

  const { query: list, brains } = useWorkspaceBrains(enabled)
  const listed = computed(() => brains.value.find(({ id }) => id === brainId.value))
  const unlisted = useBrainQuery(brainId, () => !listed.value && !list.isPending.value)
  const attached = computed(() =>
    brainId.value
      ? { brainId: brainId.value, name: (listed.value ?? unlisted.data.value)?.name ?? null }
      : null,
  )
  let shownName = ''
  watch(attached, (brain) => {
    shownName = brain?.name ?? (brain ? shownName : '')
  })
  // Drops the choice only after a 404, since the list may be stale or incomplete.
  whenever(
    () => !!draftBrainId.value && isBrainNotFound(unlisted.error.value),
    () => {
      const name = shownName
      if (name && !isDeletingBrain(queryClient, name)) showNotice((board) => board.brainDetached(name, true))
      chooseBrainForNewChat(currentWorkspaceId.value, null)
    },
  )

  function showFailure(error: unknown) {
    void toast.error(explanationOf(error) ?? translate('brain-attachment-failed'))
    if (brainErrorCode(error) === 'BRAIN_CONVERSATION_NOT_FOUND' && canonicalId.value) void readLinkAgain()
  }

  function linkCreated(variables: { conversationId: string; brainId: string }) {
    linking.mutateAsync(variables).catch(() =>
      toast.error(translate('brain-created-not-attached'), {
        action: { label: translate('brain-retry-attachment'), onClick: () => linkCreated(variables) },
      }),
    )
  }

  /** Runs `change` only for a conversation whose Brain can be changed now. */
  function choose(brain: Brain | null, change: (conversationId: string) => void) {
    if (canonicalId.value && !isMutating.value) change(canonicalId.value)
    if (selectedId.value) return
    chooseBrainForNewChat(brain?.workspaceId ?? currentWorkspaceId.value, brain?.id ?? null)
  }

  return {
    attached,
    draftBrainId,
    isMutating,
    /** True while the conversation has no server-assigned id. */
    isSettling: computed(() => !!selectedId.value && !canonicalId.value),
    select: (brain: Brain) =>
      choose(brain, (conversationId) => {
        if (link.value?.brainId !== brain.id)
          linking.mutateAsync({ conversationId, brainId: brain.id }).catch(showFailure)
      }),
    selectCreated: (brain: Brain) =>
      choose(brain, (conversationId) => linkCreated({ conversationId, brainId: brain.id })),
    detach: () =>
      choose(null, (conversationId) => {
        if (link.value !== null) unlinking.mutateAsync(conversationId).catch(showFailure)
      }),
    /** Called after the new conversation has been selected. */
    onSubmissionCommitted(sentBrainId: string | null) {
      if (sentBrainId && selectedId.value) chooseBrainForNewChat(currentWorkspaceId.value, null)
    },
  }
}
