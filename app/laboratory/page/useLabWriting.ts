import { until } from '@vueuse/core'
import { computed, type Ref, shallowRef } from 'vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { readContent } from '@/composer/editor/readContent'
import { draftOfMessage, LABORATORY, newKeptPlace } from '@/conversation/drafts/composerDrafts'
import { writeDraft } from '@/conversation/drafts/draftStore'
import { useLiveDraft } from '@/conversation/drafts/useLiveDraft'
import { provideUnsentActions } from '@/conversation/message/unsentActions'
import { useEarlySend } from '@/conversation/sending/useEarlySend'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/platform/useHaptics'
import { useStopStreamMutation } from '@/server-state/messages/messageMutations'
import type { ComposerStatus } from '@/server-state/sending/composerStatus'
import { useAuthState } from '@/session/state/useAuthState'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useLabAskStore } from '../ask/labAskStore'
import type { LabQuestion, LabSetup, PendingLabAsk } from '../ask/labAsks'
import { useLabAsk } from '../ask/useLabAsk'
import type { LabDescription } from './LabDescription'
import type { ShownLabConversation } from './useLabConversation'

interface LabWritingOptions {
  lab: LabDescription
  shown: ShownLabConversation
  /** Null if nothing can be asked with the current choice, undefined while it is loading. */
  setup: () => LabSetup | null | undefined
  composer: Readonly<Ref<{ submit: () => void; focus: (at: 'end') => void } | null>>
  onAsked: () => void
}

/** The composer logic of the lab pages: drafts, validation, retry and stop. */
export function useLabWriting({ lab, shown, setup, composer, onAsked }: LabWritingOptions) {
  const { conversationId, viewKey, conversation, history } = shown
  const { uid } = useAuthState()
  const { toast } = useHapticToast()
  const haptics = useHaptics()
  const draft = useLiveDraft({ newDraftKey: `new-${lab.id}`, workspaceId: LABORATORY })
  const { liveDraft } = draft
  const { mutateAsync } = lab.data.useAskMutation()
  const textOf = ({ question }: PendingLabAsk) =>
    draftOfMessage({ content: question.prompt, attachments: question.attachments })
  const store = useLabAskStore({
    ...lab.data,
    keepText(ask) {
      const origin = { title: translate(lab.texts.title) }
      // Another window may keep it too.
      writeDraft(newKeptPlace(uid.value, ask.trackingId), { ...textOf(ask), origin })
    },
  })
  const asks = useLabAsk({
    store,
    historyScope: lab.data.historyScope,
    conversationId,
    viewKey,
    history,
    listed: lab.data.useListedConversations(),
    send: (request) => mutateAsync(request as never),
    onAdopted(id) {
      // What was written after the question goes along.
      const from = draft.place.value
      if (from && !draft.isPlaceGone.value) draft.rename(from, { ...from, key: id })
      shown.adopt(id)
    },
    onFailedElsewhere(failed) {
      store.keep(failed)
      toast.error(translate('message-failed-to-send'))
    },
  })

  const isSetupLoading = () => setup() === undefined
  const early = useEarlySend<ComposerSubmission>({
    isLoadingFor: isSetupLoading,
    written: () => viewKey.value + readContent(liveDraft.value).text,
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
    if (draft.isPlaceGone.value || early.hold(submission)) return
    const { text, webSearch, attachments } = submission
    if (ask({ prompt: text, useWebSearch: webSearch, attachments })) accept()
  }

  /** Retries with the current preset and models, which may have caused the rejection. */
  function resend(failed: PendingLabAsk) {
    const chosen = failed.failure?.kind === 'rejected' ? setup() : failed.setup
    if (ask(failed.question, chosen)) asks.remove(failed)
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

  provideUnsentActions({
    retry: requestRetry,
    edit(localMessageId) {
      const failed = findFailed(localMessageId)
      if (!failed || !draft.put(textOf(failed))) return
      asks.remove(failed)
      composer.value?.focus('end')
    },
    remove(localMessageId) {
      const failed = findFailed(localMessageId)
      if (failed) asks.remove(failed)
    },
  })

  const stopStream = useStopStreamMutation()
  function stop() {
    if (!conversationId.value) return
    haptics.stop()
    stopStream.mutate(conversationId.value, { onError: (error) => toast.error(errorText(error)) })
  }

  return {
    draft,
    status,
    pendingRows: asks.pendingRows,
    withRowKey: asks.withRowKey,
    submit,
    async suggest(prompt: string) {
      const asked = viewKey.value
      await until(isSetupLoading).toBe(false)
      if (viewKey.value === asked) ask({ prompt, useWebSearch: false, attachments: [] })
    },
    stop,
    isStopping: stopStream.isPending,
    isConfirmingRetry: computed(() => retryTarget.value !== undefined),
    confirmRetry: () => closeRetry(resend),
    discardRetry: () => closeRetry(asks.remove),
    cancelRetry: () => closeRetry(),
  }
}
