import type { DraftDocument } from '../drafts/composerDrafts'
import type { SubmittedMessage } from './sendValidation'

/** A submission with the document it was written in, so that it can be edited again. */
export type QueuedSubmission = SubmittedMessage & { json: DraftDocument | null }

export interface QueuedMessage {
  id: string
  submission: QueuedSubmission
  status: 'waiting' | 'sending'
}

/** By conversation, in the order in which they will be sent. */
export type MessageQueues = ReadonlyMap<string, readonly QueuedMessage[]>

/** An empty queue is no queue. */
export function withQueue(
  queues: MessageQueues,
  key: string,
  queue: readonly QueuedMessage[],
): MessageQueues {
  const next = new Map(queues)
  if (queue.length) next.set(key, queue)
  else next.delete(key)
  return next
}

/** A new conversation has got its name: what waits in it goes before what waits there already. */
export function withAdoptedQueue(queues: MessageQueues, from: string, to: string): MessageQueues {
  const moved = queues.get(from) ?? []
  if (!moved.length) return queues
  return withQueue(withQueue(queues, from, []), to, [...moved, ...(queues.get(to) ?? [])])
}
