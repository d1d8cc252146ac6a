import { until } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, type Ref, shallowRef } from 'vue'
import { isNavigationFailure, NavigationFailureType, useRouter } from 'vue-router'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { readContent } from '@/composer/editor/readContent'
import { isSince, useArrivedMessages } from '@/conversation/drafts/useArrivedMessages'
import { useLiveDraft } from '@/conversation/drafts/useLiveDraft'
import { ownDraftKey } from '@/conversation/drafts/windowDrafts'
import { useEarlySend } from '@/conversation/sending/useEarlySend'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/platform/useHaptics'
import { registerUnsentSource, returnUnsentMessages } from '@/server-state/cache/userScopedState'
import { flattenConversationPages } from '@/server-state/conversations/conversationPages'
import { flattenLabHistory } from '@/server-state/laboratory/createLaboratory'
import { useStopStreamMutation } from '@/server-state/messages/messageMutations'
import type { ComposerStatus } from '@/server-state/sending/composerStatus'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { LabQuestion, LabSetup, PendingLabAsk } from '../ask/labAsks'
import { useLabAsk } from '../ask/useLabAsk'
import type { LabDescription } from './LabDescription'
import type { ShownLabConversation } from './useLabConversation'

interface LabWritingOptions {
  lab: LabDescription
  shown: ShownLabConversation
  /** Null if nothing can be asked with the current choice, undefined while it is loading. */
  setup: () => LabSetup | null | undefined
  composer: Readonly<Ref<{ submit: () => void } | null>>
  onAsked: () => void
}

/** The composer logic of the lab pages: drafts, validation, retry and stop. */
export function useLabWriting({ lab, shown, setup, composer, onAsked }: LabWritingOptions) {
  const { conversationId, conversation, history } = shown
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { toast } = useHapticToast()
  const haptics = useHaptics()
  const newDraftKey = `new-${lab.id}`
  const draft = useLiveDraft({ newDraftKey })
  const { liveDraft, liveFiles } = draft
  useArrivedMessages({ ...draft, history: useBegunHistory(lab, shown, draft.unsent) })
  const { historyScope } = lab.data
  const findConversation = lab.data.useConversationFinder()
  const asks = useLabAsk({
    historyScope,
    conversationId,
    history,
    onAdopted,
    findConversation,
    onUnsentLeft,
  })

  /** Moves text typed meanwhile to the new conversation. */
  async function onAdopted(id: string) {
    const typed = conversationId.value ? null : liveDraft.value
    if (typed) liveDraft.value = null
    shown.adopt(id)
    await nextTick()
    if (typed) liveDraft.value = typed
  }

  const toUnsent = ({ conversationId: id, question, createdAt }: PendingLabAsk) => ({
    createdAt,
    workspaceId: currentWorkspaceId.value ?? '',
    conversationId: id ?? ownDraftKey(newDraftKey),
    content: question.prompt,
    attachments: question.attachments,
  })

  /** Moves their texts to the drafts. */
  function onUnsentLeft(unsent: readonly PendingLabAsk[], asker: string) {
    returnUnsentMessages(asker, unsent.map(toUnsent))
  }
  onScopeDispose(registerUnsentSource(() => asks.unsentAsks().map(toUnsent)))

  const isSetupLoading = () => setup() === undefined
  const early = useEarlySend<ComposerSubmission>({
    isLoadingFor: isSetupLoading,
    text: () => readContent(liveDraft.value).text,
    send: () => composer.value?.submit(),
  })

  const status = computed<ComposerStatus>(() => {
    if (conversation.value?.status === 'STREAMING') return 'streaming'
    const isBusy = conversation.value?.status === 'BUSY' || asks.isBusy.value || early.isHeld.value
    return isBusy ? 'busy' : 'idle'
  })

  /** True when the question is on its way. */
  function ask(question: LabQuestion, chosen = setup()) {
    if (status.value !== 'idle') return false
    if (!chosen) {
      toast.info(translate(lab.texts.chooseFirst))
      return false
    }
    asks.ask(question, chosen)
    onAsked()
    return true
  }

  function submit(submission: ComposerSubmission, accept: () => void) {
    if (early.hold(submission)) return
    const { text, webSearch, attachments } = submission
    if (ask({ prompt: text, useWebSearch: webSearch, attachments })) accept()
  }

  /** Retries with the current preset and models, which may have caused the rejection. */
  function resend(failed: PendingLabAsk) {
    const chosen = failed.failure?.kind === 'rejected' ? setup() : failed.setup
    if (ask(failed.question, chosen)) asks.discard(failed)
  }

  const findFailed = (id: string | null) =>
    asks.failedAsks.value.find(({ localMessageId }) => localMessageId === id)
  const retryTargetId = shallowRef<string | null>(null)
  /** The question whose retry needs a confirmation. Undefined if it turns out to have arrived. */
  const retryTarget = computed(() => findFailed(retryTargetId.value))

  function requestRetry(localMessageId: string) {
    const failed = findFailed(localMessageId)
    if (failed?.failure?.kind === 'rejected') resend(failed)
    else retryTargetId.value = localMessageId
  }

  function closeRetry(action?: (failed: PendingLabAsk) => void) {
    if (retryTarget.value) action?.(retryTarget.value)
    retryTargetId.value = null
  }

  // "New" also clears a failed first question if the URL doesn't change.
  const stopListening = useRouter().afterEach(async (to, from, failure) => {
    const isRepeated = isNavigationFailure(failure, NavigationFailureType.duplicated)
    if (to.params.id || !(isRepeated || to.path !== from.path)) return
    await nextTick()
    if (!conversationId.value) asks.failedAsks.value.forEach(asks.discard)
  })
  onScopeDispose(stopListening)

  const stopStream = useStopStreamMutation()
  function stop() {
    if (!conversationId.value) return
    haptics.stop()
    stopStream.mutate(conversationId.value, { onError: (error) => toast.error(errorText(error)) })
  }

  return {
    written: liveDraft,
    files: liveFiles,
    draftId: draft.draftId,
    status,
    pendingRows: asks.pendingRows,
    withRowKey: asks.withRowKey,
    submit,
    async suggest(prompt: string) {
      await until(isSetupLoading).toBe(false)
      ask({ prompt, useWebSearch: false, attachments: [] })
    },
    stop,
    isStopping: stopStream.isPending,
    requestRetry,
    isConfirmingRetry: computed(() => retryTarget.value !== undefined),
    confirmRetry: () => closeRetry(resend),
    discardRetry: () => closeRetry(asks.discard),
    cancelRetry: () => closeRetry(),
  }
}

/** The current history, or that of a conversation whose first question was sent before a reload. */
function useBegunHistory(
  { data }: LabDescription,
  { conversationId, history }: ShownLabConversation,
  unsent: ReturnType<typeof useLiveDraft>['unsent'],
) {
  const { data: list } = data.useConversationsQuery()
  const begunId = computed(() => {
    const [first] = conversationId.value ? [] : unsent.value
    return (first && flattenConversationPages(list.value).find((row) => isSince(first, row))?.id) ?? null
  })
  const { data: begun } = data.useConversationHistoryQuery(begunId, null)
  return computed(() => (conversationId.value ? (history.value ?? []) : flattenLabHistory(begun.value)))
}
