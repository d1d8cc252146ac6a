import type { Message } from '@api/records'
import { trimMessage } from '@api/trimMessage'
import type { QueryClient } from '@tanstack/vue-query'
import { type ConversationData, rowsOf } from '../conversations/conversationCopies'
import { flattenMessagePages } from '../messages/historyPages'
import { cachedHistories } from '../messages/messageHistoryWriters'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'
import { laboratoryKeysOf } from '../query-keys/laboratoryQueryKeys'
import type { SendSnapshot } from './sendSnapshot'

/** What is known of a message whose response was lost. */
interface SentMessage {
  uid: string
  content: string
  /** Unknown for a correction, since the service leaves out deleted files. */
  attachments?: readonly unknown[]
  after: string | null
}

/**
 * Whether a stored message is the sent one. In doubt it isn't: a row too many can be deleted, a lost text
 * can't be restored.
 */
export const isCopyOf = ({ uid, content, attachments, after }: SentMessage, stored: Message) =>
  stored.role === 'USER' &&
  stored.userId === uid &&
  after !== null &&
  stored.createdAt > after &&
  trimMessage(stored.content) === trimMessage(content) &&
  (!attachments ||
    stored.contentParts.filter(({ type }) => type === 'image' || type === 'file').length ===
      attachments.length)

type Destination = Pick<SendSnapshot, 'workspaceId' | 'folderId' | 'conversationId'>

/** The rows of the list in which a new conversation will show up. Undefined until it is loaded. */
export function destinationRows(
  queryClient: QueryClient,
  uid: string,
  { workspaceId, folderId }: Destination,
) {
  const { folder, sidebar } = conversationQueryKeys
  const queryKey =
    laboratoryKeysOf(workspaceId)?.conversations(uid) ??
    (folderId ? folder(uid, folderId) : sidebar(uid, workspaceId))
  const list = queryClient.getQueryData<ConversationData>(queryKey)
  return list && rowsOf(list)
}

/** The newest of the server's times that is known where the message goes. */
export function newestKnown(queryClient: QueryClient, uid: string, to: Destination): string | null {
  return newestTime(
    to.conversationId
      ? cachedHistories(queryClient, uid, to.conversationId).map(flattenMessagePages)[0]
      : destinationRows(queryClient, uid, to),
  )
}

/** The latest activity is never older than the newest record, which may stand on a later page. */
function newestTime(records: readonly { createdAt: string; updatedAt: string }[] | undefined) {
  const times = records?.flatMap(({ createdAt, updatedAt }) => [createdAt, updatedAt])
  return times ? (times.sort().at(-1) ?? '') : null
}
