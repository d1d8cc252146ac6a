import { effectScope, shallowRef, watch } from 'vue'
import { singleton } from '@/foundation/runtime/singleton'
import { createOutbox } from '@/server-state/sending/outbox'
import { useAuthState } from '@/session/state/useAuthState'
import type { DraftDocument } from '../drafts/composerDrafts'
import type { SubmittedMessage } from './sendValidation'

/** A submission with its editor document, so that it can be edited. */
export type QueuedSubmission = SubmittedMessage & { json: DraftDocument | null }

export interface QueuedMessage {
  id: string
  workspaceId: string
  conversationId: string
  /** Orders the queue. */
  position: number
  submission: QueuedSubmission
  /** The page that sends it when its turn comes. In all others, and if null, it waits for "Send now". */
  sender: string | null
}

/** Another one after each change of user. */
let thisPage = ''

export const isResting = ({ sender }: QueuedMessage) => sender !== thisPage

/** The messages of all conversations that wait for a running answer. */
export const useQueueStore = () =>
  singleton('composer-message-queues', () => effectScope(true).run(createQueueStore)!)

function createQueueStore() {
  const { uid } = useAuthState()
  const queue = shallowRef<readonly QueuedMessage[]>([])
  const without = (id: string) => queue.value.filter((item) => item.id !== id)

  function show(item: QueuedMessage) {
    queue.value = [...without(item.id), item].sort((a, b) => a.position - b.position)
  }
  function hide(id: string) {
    queue.value = without(id)
  }
  const outbox = createOutbox<QueuedMessage>('queue', { show, hide })
  watch(
    uid,
    (owner) => {
      thisPage = crypto.randomUUID()
      queue.value = []
      outbox.open(owner)
    },
    { immediate: true, flush: 'sync' },
  )

  function put(item: QueuedMessage) {
    show(item)
    outbox.put(item.id, item)
  }

  return {
    queue,
    isTaken: outbox.isTaken,
    add: (item: Pick<QueuedMessage, 'workspaceId' | 'conversationId' | 'submission'>) =>
      put({ ...item, id: crypto.randomUUID(), position: Date.now(), sender: thisPage }),
    change: (item: QueuedMessage, fields: Partial<QueuedMessage>) => put({ ...item, ...fields }),
    /** This page sends the message when its turn comes. */
    release: (item: QueuedMessage) => put({ ...item, sender: thisPage }),
    /** Call when the message has another place, or is deleted by its writer. */
    remove(id: string) {
      hide(id)
      outbox.delete(id)
    },
  }
}
