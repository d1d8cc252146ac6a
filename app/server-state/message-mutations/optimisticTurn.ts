import type { RegenerateRequest } from '@api/operations/messages'
import type { AssistantMessage, Message } from '@api/records'
import {
  flattenMessagePages,
  type MessageHistory,
  mapMessages,
  mergeMessagesIntoHistory,
  type RemovedMessage,
  removeMessages,
  restoreMessages,
} from '../messages/historyPages'

/** What a replaced turn looked like before. */
export interface TurnBefore {
  question: Message
  /** The time of the newest message. Later ones belong to the new turn. */
  until: string
  answer: AssistantMessage | undefined
  removed: RemovedMessage[]
}

export function findTurn(
  history: MessageHistory,
  questionId: string,
  until = flattenMessagePages(history).at(-1)?.createdAt ?? '',
): TurnBefore | undefined {
  const messages = flattenMessagePages(history).filter(
    ({ createdAt }) => Date.parse(createdAt) <= Date.parse(until),
  )
  const start = messages.findIndex(({ id }) => id === questionId)
  const question = messages[start]
  if (!question) return undefined
  const later = messages.slice(start + 1)
  const answer = later.find(
    (message): message is AssistantMessage => message.role === 'ASSISTANT' && message.replyTo === questionId,
  )
  const { removed } = removeMessages(
    history,
    new Set(later.filter((message) => message !== answer).map(({ id }) => id)),
  )
  return { question, until, answer, removed }
}

/** Shows the new question with an empty pending answer and removes what follows. */
export function withOptimisticTurn(
  history: MessageHistory,
  request: RegenerateRequest,
  until?: string,
): MessageHistory {
  const { userMessageId, content, askFrom } = request
  const turn = findTurn(history, userMessageId, until)
  if (!turn) return history
  const kept = removeMessages(history, new Set(turn.removed.map(({ message }) => message.id))).history
  return mapMessages(kept, (message) => {
    if (message.id === userMessageId && message.role === 'USER') return { ...message, content, askFrom }
    return message === turn.answer ? pendingAnswer(turn.answer, request) : message
  })
}

function pendingAnswer(
  answer: AssistantMessage,
  { askFrom, userMessageId }: RegenerateRequest,
): AssistantMessage {
  return {
    ...answer,
    content: '',
    contentParts: [],
    status: 'PENDING',
    tokenCount: null,
    modelName: askFrom,
    replyTo: userMessageId,
    activeStreamBuffer: [],
  }
}

export function revertTurn(
  history: MessageHistory,
  { question, answer, removed }: TurnBefore,
): MessageHistory {
  const original = mapMessages(history, (message) => {
    if (message.id === question.id && message.role === 'USER' && question.role === 'USER') {
      return { ...message, content: question.content, askFrom: question.askFrom }
    }
    return answer && message.id === answer.id && message.status === 'PENDING' ? answer : message
  })
  return restoreMessages(original, removed)
}

export function replaceQuestion(
  history: MessageHistory,
  { userMessageId }: RegenerateRequest,
  pendingAnswerId: string | null,
  question: Message,
): MessageHistory {
  const replaced = replaceMessage(history, userMessageId, question)
  const isAnswered = flattenMessagePages(replaced).some(
    (message) =>
      message.role === 'ASSISTANT' && message.replyTo === question.id && message.id !== pendingAnswerId,
  )
  if (isAnswered) return withoutMessage(replaced, pendingAnswerId)
  return mapMessages(replaced, (message) =>
    message.id === pendingAnswerId && message.role === 'ASSISTANT'
      ? { ...message, replyTo: question.id }
      : message,
  )
}

/** Merges the message as usual if the replaced one isn't there. */
export function replaceMessage(
  history: MessageHistory,
  replacedId: string | null,
  message: Message,
): MessageHistory {
  const ids = new Set(history.pages.flatMap(({ messages }) => messages.map(({ id }) => id)))
  if (!replacedId || !ids.has(replacedId) || ids.has(message.id)) {
    return mergeMessagesIntoHistory(withoutMessage(history, replacedId), [message])
  }
  return mapMessages(history, (shown) => (shown.id === replacedId ? message : shown))
}

export function withoutMessage(history: MessageHistory, id: string | null): MessageHistory {
  return id ? removeMessages(history, new Set([id])).history : history
}
