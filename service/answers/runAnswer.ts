import { setTimeout as pause } from 'node:timers/promises'
import type { ContentPart, StreamPart } from '../../api/content'
import type { AssistantMessage, Conversation, Message, UserMessage } from '../../api/records'
import { audience, type ConversationRow, findConversation, recordActivity } from '../conversations'
import { addMessage, findMessage, toMessage } from '../messages'
import { tellMessage } from '../postMessage'
import type { Services, ServiceUser } from '../route'
import type { Store } from '../store'
import { toStoredAnswer } from './storedAnswer'

/** An answer that is being written now. */
export interface RunningAnswer {
  messageId: string
  buffer: StreamPart[]
  stop: () => Promise<void>
  finished: Promise<void>
}

export interface ScriptTools {
  /** Rejects if the answer is stopped. */
  wait: (milliseconds: number) => Promise<void>
  answer: AssistantMessage
}

export type AnswerScript = (tools: ScriptTools) => AsyncGenerator<ContentPart>

interface Asked {
  conversation: ConversationRow
  question: UserMessage
  modelName: string
  asker: ServiceUser
  trackingId: string
  script: AnswerScript
}

/** Thrown by a script to simulate a model's error. */
export class AnswerFailure extends Error {
  readonly httpStatus: number
  constructor(message: string, httpStatus: number) {
    super(message)
    this.httpStatus = httpStatus
  }
}

const THINKING_TIME = 300
/** Interval for saving a running answer. */
const SAVE_INTERVAL = 1000

/** Stores an empty answer, sends the events and starts streaming, without delaying the HTTP response. */
export function beginAnswer(services: Services, asked: Asked): AssistantMessage {
  const { conversation, question, modelName, trackingId } = asked
  const conversationId = conversation.id
  changeStatus(services, conversation, 'BUSY', { parentMessageId: question.id, askedModel: modelName })
  const answer = addMessage(services.store, {
    role: 'ASSISTANT',
    status: 'PENDING',
    conversationId,
    content: '',
    modelName,
    replyTo: question.id,
  })
  tellMessage(services, conversation, answer, trackingId)

  services.store.afterCommit(() => {
    const stopping = new AbortController()
    const buffer: StreamPart[] = []
    const finished = runAnswer(services, asked, answer, buffer, stopping.signal)
      .catch((error) => console.error(error))
      .finally(() => {
        if (services.answers.get(conversationId)?.messageId === answer.id)
          services.answers.delete(conversationId)
      })
    const stop = () => {
      stopping.abort()
      return finished
    }
    services.answers.set(conversationId, { messageId: answer.id, buffer, stop, finished })
  })
  return answer
}

async function runAnswer(
  services: Services,
  { conversation, question, asker, trackingId, script }: Asked,
  answer: AssistantMessage,
  buffer: StreamPart[],
  signal: AbortSignal,
) {
  const { store, realtime, pace } = services
  const conversationId = conversation.id
  const stream = { conversationId, aiMessageId: answer.id }
  const wait = (milliseconds: number) => pause(milliseconds * pace, undefined, { signal })
  let outcome: Message['status'] = 'COMPLETED'
  let failure: AnswerFailure | undefined
  let savedAt = Date.now()

  try {
    await wait(THINKING_TIME)
    changeStatus(services, conversation, 'STREAMING', { parentMessageId: question.id })
    for await (const content of framed(script({ wait, answer }))) {
      const part = { ...content, seq: buffer.length }
      buffer.push(part)
      realtime.tellConversation(conversationId, [asker.uid], 'conversation:stream_chunk', { ...stream, part })
      if (Date.now() - savedAt > SAVE_INTERVAL) {
        saveAnswer(store, answer.id, buffer)
        savedAt = Date.now()
      }
      await wait(20 + Math.random() * 20)
    }
  } catch (error) {
    outcome = signal.aborted ? 'CANCELLED' : 'FAILED'
    if (!signal.aborted)
      failure = error instanceof AnswerFailure ? error : new AnswerFailure(String(error), 500)
  }

  const end = () => {
    // Deleted meanwhile.
    if (!findMessage(store, answer.id)) return
    saveAnswer(store, answer.id, buffer, outcome)
    if (failure) {
      const { message, httpStatus } = failure
      const payload = { ...stream, trackingId, message, httpStatus }
      realtime.tellConversation(conversationId, [asker.uid], 'conversation:stream_error', payload)
    } else {
      realtime.tellConversation(conversationId, [asker.uid], 'conversation:stream_ended', {
        ...stream,
        buffer,
      })
    }
    const current = findConversation(store, conversationId)!
    recordActivity(services, current, toMessage(findMessage(store, answer.id)!))
    // Sent last, since clients then refetch the history.
    changeStatus(services, current, 'IDLE', { parentMessageId: question.id })
  }
  // Waits while the disk is full: nobody can ask in a conversation whose answer has no end.
  while (store.isOpen()) {
    try {
      return store.transaction(end)
    } catch (error) {
      console.error(error)
      await pause(1000 * pace)
    }
  }
}

async function* framed(content: ReturnType<AnswerScript>): ReturnType<AnswerScript> {
  yield { type: 'start' }
  yield { type: 'start-step' }
  yield* content
  yield { type: 'finish-step' }
  yield { type: 'finish' }
}

function saveAnswer(store: Store, id: string, buffer: StreamPart[], status?: Message['status']) {
  const { content, contentParts } = toStoredAnswer(buffer)
  store.run(
    `UPDATE messages SET content = ?, contentParts = ?, tokenCount = ?, updatedAt = ?, status = coalesce(?, status)
     WHERE id = ?`,
    content,
    JSON.stringify(contentParts),
    String(Math.ceil(content.length / 4)),
    new Date().toISOString(),
    status ?? null,
    id,
  )
}

function changeStatus(
  { store, realtime }: Services,
  row: ConversationRow,
  status: Conversation['status'],
  details: { parentMessageId?: string; askedModel?: string } = {},
) {
  store.update('conversations', row.id, { status })
  const payload = { conversationId: row.id, status, ...details }
  realtime.tell(audience(store, row), 'conversation:status_changed', payload)
}

/** Adds the text streamed so far, for clients that open the conversation now. */
export const withRunningText = (
  answers: Services['answers'],
  conversationId: string,
  messages: Message[],
) => {
  const running = answers.get(conversationId)
  return messages.map((message) =>
    message.id === running?.messageId ? { ...message, activeStreamBuffer: [...running.buffer] } : message,
  )
}

/** Marks answers as failed that were interrupted by a crash. */
export function failInterruptedAnswers(store: Store) {
  store.run(`UPDATE messages SET status = 'FAILED' WHERE role = 'ASSISTANT' AND status = 'PENDING'`)
  store.run(`UPDATE conversations SET status = 'IDLE' WHERE status != 'IDLE'`)
}
