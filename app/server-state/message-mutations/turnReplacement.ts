import type { RegenerateRequest } from '@api/operations/messages'
import type { Message } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import { changeJournalOf } from '../cache/changeJournal'
import { removeMessages } from '../messages/historyPages'
import { cachedHistories, type HistoryChange, historyChange } from '../messages/messageHistoryWriters'
import { deletedRecordsOf } from '../removal/deletedRecords'
import { classifySendError } from '../sending/sendFailure'
import {
  findTurn,
  replaceMessage,
  replaceQuestion,
  revertTurn,
  type TurnBefore,
  withOptimisticTurn,
  withoutMessage,
} from './optimisticTurn'

/** One regenerated answer or edited question, until the server has confirmed all of it. */
interface TurnReplacement {
  uid: string
  request: RegenerateRequest
  before: TurnBefore | undefined
  /** The old answer's id, used for the new one until the server assigns its id. */
  pendingAnswerId: string | null
  /** The new question's id, once known. */
  questionId: string | null
  isAcknowledged: boolean
  isRolledBack: boolean
  /** Ends the optimistic change. */
  release: () => void
}

export type TurnEvent =
  | { kind: 'message'; trackingId: string | undefined; conversationId: string; message: Message | null }
  | { kind: 'deleted'; conversationId: string; deletedMessageIds: ReadonlySet<string> }

const MAX_REPLACEMENTS = 20
const replacementsOf = memoizeByObject((_: QueryClient): TurnReplacement[] => [])

export function beginTurnReplacement(queryClient: QueryClient, uid: string, request: RegenerateRequest) {
  const { conversationId, userMessageId } = request
  const [history] = cachedHistories(queryClient, uid, conversationId)
  const before = history && findTurn(history, userMessageId)
  const replacement: TurnReplacement = {
    uid,
    request,
    before,
    pendingAnswerId: before?.answer?.id ?? null,
    questionId: null,
    isAcknowledged: false,
    isRolledBack: false,
    release: () => {},
  }
  showOptimistically(queryClient, replacement)
  const replacements = replacementsOf(queryClient)
  replacements.unshift(replacement)
  replacements.splice(MAX_REPLACEMENTS)
  return replacement
}

/** When the newest message was sent that the person could see before replacing the turn. */
export const seenUntil = (queryClient: QueryClient, { trackingId }: RegenerateRequest) =>
  replacementsOf(queryClient).find(({ request }) => request.trackingId === trackingId)?.before?.until

/** Rolls back after a failed request, unless events show that the server did it. */
export function failTurnReplacement(queryClient: QueryClient, replacement: TurnReplacement, error: unknown) {
  const { before, isAcknowledged } = replacement
  replacement.release()
  if (isAcknowledged) return
  if (before) change(queryClient, replacement, (history) => revertTurn(history, before))
  replacement.isRolledBack = true
  if (classifySendError(error).kind === 'rejected') {
    const replacements = replacementsOf(queryClient)
    replacements.splice(replacements.indexOf(replacement), 1)
  }
}

/**
 * Applies an event to the replaced turn that it belongs to. Returns null for other events, which the
 * caller must write to the cache itself.
 */
export function reconcileTurnReplacement(
  queryClient: QueryClient,
  uid: string,
  event: TurnEvent,
  known?: TurnReplacement,
): { replacedMessageId: string | null } | null {
  const replacement = known ?? replacementsOf(queryClient).find((candidate) => isAbout(candidate, uid, event))
  if (!replacement) return null
  if (replacement.isRolledBack) showOptimistically(queryClient, replacement)
  replacement.isRolledBack = false
  replacement.isAcknowledged = true
  const { pendingAnswerId, request } = replacement
  if (event.kind === 'deleted') {
    // The old question and answer are placeholders for the new ones.
    const gone = new Set(event.deletedMessageIds)
    for (const id of [request.userMessageId, pendingAnswerId]) if (id) gone.delete(id)
    change(queryClient, replacement, (history) => removeMessages(history, gone).history)
    return { replacedMessageId: null }
  }

  const { message } = event
  if (message?.role === 'USER') {
    replacement.questionId = message.id
    // The old question's own response may still be on its way.
    if (message.id !== request.userMessageId)
      deletedRecordsOf(queryClient).messages.add(request.userMessageId)
    change(queryClient, replacement, (history) => replaceQuestion(history, request, pendingAnswerId, message))
    return { replacedMessageId: request.userMessageId }
  }
  change(queryClient, replacement, (history) =>
    message ? replaceMessage(history, pendingAnswerId, message) : withoutMessage(history, pendingAnswerId),
  )
  replacement.pendingAnswerId = null
  return { replacedMessageId: pendingAnswerId }
}

function isAbout({ uid, request, questionId }: TurnReplacement, viewer: string, event: TurnEvent): boolean {
  if (uid !== viewer || request.conversationId !== event.conversationId) return false
  if (event.kind === 'deleted') return event.deletedMessageIds.has(request.userMessageId)
  const { trackingId, message } = event
  const isAnswer = message?.role === 'ASSISTANT' && message.replyTo !== null && message.replyTo === questionId
  return trackingId === request.trackingId || isAnswer
}

function showOptimistically(queryClient: QueryClient, replacement: TurnReplacement) {
  const { uid, request, before } = replacement
  const apply: HistoryChange = (history) => withOptimisticTurn(history, request, before?.until)
  replacement.release = changeJournalOf(queryClient).writeOptimistic(
    historyChange(uid, request.conversationId, apply),
  )
}

function change(queryClient: QueryClient, { uid, request }: TurnReplacement, apply: HistoryChange) {
  changeJournalOf(queryClient).write(historyChange(uid, request.conversationId, apply))
}
