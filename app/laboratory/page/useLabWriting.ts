import { until } from '@vueuse/core'
import { computed, nextTick, type Ref, watch } from 'vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { draftOfMessage } from '@/composer/drafts/draftContent'
import { useEarlySend } from '@/composer/drafts/useEarlySend'
import { useLiveDraft } from '@/composer/drafts/useLiveDraft'
import { readContent } from '@/composer/editor/readContent'
import { provideUnsentActions } from '@/conversation/message/unsentActions'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useStopStreamMutation } from '@/server-state/message-mutations/messageMutations'
import type { ComposerStatus } from '@/server-state/sending/composerStatus'
import { deriveConversationTitle } from '@/server-state/sending/deriveConversationTitle'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { LabDescription, LabSetup } from './LabDescription'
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
  const { selectedId, canonicalId, displayId, conversation, leaveConversation } = shown
  const { toast } = useHapticToast()
  const haptics = useHaptics()
  const sending = useMessageSendOperations()
  const draft = useLiveDraft(lab.data.historyScope)

  const isLoading = () => setup() === undefined || shown.isLoading()
  const written = () => displayId.value + readContent(draft.liveDraft.value).text
  const early = useEarlySend<ComposerSubmission>({
    isLoadingFor: isLoading,
    written,
    send: () => composer.value?.submit(),
  })

  const status = computed<ComposerStatus>(() => {
    const sendingStatus = sending.composerStatus(selectedId.value, conversation.value?.status)
    return sendingStatus === 'idle' && early.isHeld.value ? 'busy' : sendingStatus
  })

  type Question = Pick<ComposerSubmission, 'text' | 'webSearch' | 'attachments'>

  function ask({ text, webSearch, attachments }: Question, accept = () => {}) {
    const chosen = setup()
    if (status.value !== 'idle') return
    if (!chosen) return void toast.info(translate(lab.texts.chooseFirst))
    const { conversationId: id } = sending.send({
      kind: 'asking-ai',
      workspaceId: lab.data.historyScope,
      folderId: null,
      conversationId: canonicalId.value,
      content: text,
      attachments,
      attachmentIds: attachments.map((file) => file.id),
      title: deriveConversationTitle(text, translate(lab.texts.title)),
      createdAt: new Date().toISOString(),
      askFrom: chosen.askFrom,
      brainId: null,
      laboratory: { useWebSearch: webSearch, ...chosen.choice },
    })
    accept()
    if (!canonicalId.value) shown.enterConversation(id)
    onAsked()
  }

  const find = (id: string) => sending.operations.value.find(({ localMessageId }) => localMessageId === id)

  // The preset or models may have caused a rejection, so refused questions are retried with the current ones.
  const refused = () =>
    sending.operations.value.filter(
      ({ failure, snapshot }) =>
        failure?.kind === 'rejected' && snapshot.workspaceId === lab.data.historyScope,
    )
  watch(
    [setup, () => refused().length],
    ([chosen]) => {
      if (!chosen) return
      for (const { localMessageId, snapshot } of refused()) {
        const laboratory = { ...snapshot.laboratory, ...chosen.choice }
        sending.amend(localMessageId, { ...snapshot, askFrom: chosen.askFrom, laboratory })
      }
    },
    { immediate: true },
  )

  provideUnsentActions({
    retry: sending.retry,
    async edit(id) {
      const unsent = find(id)
      if (!unsent) return
      const begunId = unsent.snapshot.conversationId ? undefined : unsent.conversationId
      if (begunId) await leaveConversation()
      await nextTick()
      if (!draft.put(draftOfMessage(unsent.snapshot), begunId)) return
      sending.remove(id)
      composer.value?.focus('end')
    },
    remove: sending.remove,
  })

  const stopStream = useStopStreamMutation()
  /** Not if another conversation has been opened. */
  const concernsStop = () => stopStream.variables.value === canonicalId.value
  function stop() {
    if (!canonicalId.value) return
    haptics.stop()
    stopStream.mutate(canonicalId.value, {
      onError: (error) => concernsStop() && toast.error(errorText(error)),
    })
  }

  return {
    draft,
    status,
    submit(submission: ComposerSubmission, accept: () => void) {
      if (!draft.isPlaceGone.value && !early.hold(submission)) ask(submission, accept)
    },
    /** Going on writing takes back a suggestion that waits for the page to load. */
    async suggest(text: string) {
      const before = written()
      await until(isLoading).toBe(false)
      if (written() === before) ask({ text, webSearch: false, attachments: [] })
    },
    stop,
    isStopping: computed(() => stopStream.isPending.value && concernsStop()),
  }
}
