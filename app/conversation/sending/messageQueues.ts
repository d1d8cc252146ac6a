import type { DraftDocument } from '../drafts/composerDrafts'
import type { SubmittedMessage } from './sendValidation'

/** A submission with its editor document, so that it can be edited. */
export type QueuedSubmission = SubmittedMessage & { json: DraftDocument | null }

export interface QueuedMessage {
  id: string
  submission: QueuedSubmission
  status: 'waiting' | 'sending'
}

/** By conversation, in the order in which they will be sent. */
export type MessageQueues = ReadonlyMap<string, readonly QueuedMessage[]>

/** Removes empty queues. */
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

/** Moves the queue to the server-assigned id, before messages already queued there. */
export function withAdoptedQueue(queues: MessageQueues, from: string, to: string): MessageQueues {
  const moved = queues.get(from) ?? []
  if (!moved.length) return queues
  return withQueue(withQueue(queues, from, []), to, [...moved, ...(queues.get(to) ?? [])])
}
