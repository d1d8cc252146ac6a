import { computed, type Ref, watch } from 'vue'
import type { ComposerSubmission } from '@/composer/ComposerSubmission'
import { draftOfSubmission } from '@/composer/drafts/draftContent'
import { windows } from '@/composer/drafts/thisWindow'
import { useUnsentTexts } from '@/composer/drafts/unsentStore'
import type { UnsentText } from '@/composer/drafts/unsentText'
import { readContent } from '@/composer/editor/readContent'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import type { ComposerStatus } from '@/server-state/sending/useMessageSendOperations'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useAuthState } from '@/session/state/useAuthState'
import { onOwnerChange } from '@/session/state/userDeparture'
import type { SubmittedMessage } from './sendValidation'

type QueuedText = UnsentText & Required<Pick<UnsentText, 'queued'>>
const isQueued = (text: UnsentText): text is QueuedText => !!text.queued

/** After a reload or another sign-in, queued messages wait for "Send now". */
let thisPage = crypto.randomUUID()
onOwnerChange(() => {
  thisPage = crypto.randomUUID()
})
const isResting = ({ queued }: QueuedText) => queued.sender !== thisPage

const submissionOf = ({ json, files, isComment, queued }: QueuedText): SubmittedMessage => ({
  ...readContent(json),
  asking: !isComment,
  attachments: files,
  brainId: null,
  reasoningEffort: queued.reasoningEffort,
  modelId: queued.modelId,
})

interface SendQueueOptions {
  status: Readonly<Ref<ComposerStatus>>
  /** Whether the conversation can take a message now. */
  isReady: Readonly<Ref<boolean>>
  /** Set while the message sent last has failed. */
  lastFailure: Readonly<Ref<string | null>>
  /** Why the message can't be sent now. */
  obstacleOf: (submission: SubmittedMessage) => 'loading' | 'early' | 'refused' | null
  submit: (submission: SubmittedMessage) => boolean
}

/** Queues messages while an answer is streaming and sends them one by one. */
export function useMessageSendQueue(options: SendQueueOptions) {
  const { status, isReady, lastFailure, obstacleOf, submit } = options
  const { all, put, remove, save } = useUnsentTexts()
  const { uid } = useAuthState()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const queue = computed(() =>
    all.value
      .filter(isQueued)
      .filter(({ place }) => isSameConversation(selectedConversationId.value, place.conversationId))
      .reverse(),
  )
  const next = computed(() => queue.value.find((item) => !isResting(item)))
  const isFree = computed(() => status.value === 'idle' && isReady.value)
  const obstacle = computed(() => (isFree.value && next.value ? obstacleOf(submissionOf(next.value)) : null))

  const change = (items: QueuedText[], fields: Partial<QueuedText['queued']>) =>
    put(items.map((item) => ({ ...item, queued: { ...item.queued, ...fields } })))
  /** As it is now, if no other window has taken it away. */
  const current = (id: string) =>
    save()
      .filter(isQueued)
      .find((text) => text.id === id)
  const removeOne = (id: string) => remove((text) => text.id === id)

  watch(
    [isFree, next, obstacle, lastFailure],
    ([, item, , failure], [, , , previousFailure]) => {
      // The others may build on the message that has failed.
      if (failure && failure !== previousFailure) {
        change(
          queue.value.filter((each) => !isResting(each)),
          { sender: null },
        )
      } else if (isFree.value && item && !obstacle.value) {
        if (current(item.id) && submit(submissionOf(item))) removeOne(item.id)
      }
    },
    { immediate: true },
  )

  return {
    items: computed(() =>
      queue.value.map((item) => ({
        id: item.id,
        text: readContent(item.json).text,
        attachmentCount: item.files.length,
        isResting: isResting(item),
      })),
    ),
    /** Whether a new message has to wait for one in the queue. */
    isWaiting: computed(() => next.value !== undefined),
    /** True if the next message can't be sent as it is, which blocks the others. */
    isBlocked: computed(() => obstacle.value === 'refused'),
    enqueue(submission: ComposerSubmission & { modelId: string }) {
      const [workspaceId, conversationId] = [currentWorkspaceId.value, selectedConversationId.value]
      if (!workspaceId || !conversationId) return false
      const { modelId, reasoningEffort } = submission
      const text: UnsentText = {
        ...draftOfSubmission(submission),
        id: crypto.randomUUID(),
        place: { uid: uid.value, workspaceId, conversationId },
        windowId: windows.value[0],
        queued: { sender: thisPage, modelId, reasoningEffort },
        // After those that wait already, also if the clock was set back.
        writtenAt: Math.max(Date.now(), (queue.value.at(-1)?.writtenAt ?? 0) + 1),
      }
      put([text])
      return true
    },
    remove: removeOne,
    clear: () => remove((text) => queue.value.some(({ id }) => id === text.id)),
    sendNow: (id: string) =>
      change(
        queue.value.filter((item) => item.id === id),
        { sender: thisPage },
      ),
    find: current,
    /** The person has picked a model, which replaces those that may not answer. */
    useModel(modelId: string) {
      const refused = queue.value.filter((item) => obstacleOf(submissionOf(item)) === 'refused')
      if (isReady.value) change(refused, { modelId })
    },
  }
}
