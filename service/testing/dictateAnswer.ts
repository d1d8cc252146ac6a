import { randomUUID } from 'node:crypto'
import { setTimeout as pause } from 'node:timers/promises'
import { type AnswerScript, beginAnswer } from '../answers/runAnswer'
import { findConversation } from '../conversations'
import { postMessage } from '../postMessage'
import type { Services, ServiceUser } from '../route'

interface Dictation {
  asker: ServiceUser
  conversationId: string
  question?: string
  chunks: string[]
  chunksPerSecond: number
}

/** An answer of a given text at a fixed rate, for measurements. Resolves when it has ended. */
export function dictateAnswer(
  services: Services,
  { asker, conversationId, question: content = 'Go on.', chunks, chunksPerSecond }: Dictation,
) {
  const conversation = findConversation(services.store, conversationId)!
  const trackingId = randomUUID()
  const question = postMessage(services, conversation, asker, {
    content,
    askFrom: 'AUTO',
    trackingId,
  })
  const script: AnswerScript = async function* () {
    const start = performance.now()
    yield { type: 'text-start', id: 'text' }
    for (const [index, text] of chunks.entries()) {
      await pause(Math.max(0, start + (index * 1000) / chunksPerSecond - performance.now()))
      yield { type: 'text-delta', id: 'text', text }
    }
    yield { type: 'text-end', id: 'text' }
  }
  beginAnswer(
    { ...services, pace: 0 },
    { conversation, question, modelName: 'AUTO', asker, trackingId, script },
  )
  return services.answers.get(conversationId)!.finished
}
