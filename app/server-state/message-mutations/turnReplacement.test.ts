import { ClientError } from '@api/ClientError'
import { QueryClient } from '@tanstack/vue-query'
import { beforeEach, describe, expect, test } from 'vitest'
import { flattenMessagePages, type MessageHistory, newHistory } from '../messages/historyPages'
import { mergeMessagesInCache } from '../messages/messageHistoryWriters'
import { messageQueryKeys } from '../query-keys/messageQueryKeys'
import { answer, minute, permutations, question } from '../testing/records'
import {
  beginTurnReplacement,
  failTurnReplacement,
  reconcileTurnReplacement,
  type TurnEvent,
} from './turnReplacement'

const key = messageQueryKeys.history('sara', 'workspace', 'conversation')
const earlier = question({ id: 'earlier', createdAt: minute(-1), askFrom: null })
const oldTurn = [question(), answer()]
const later = [question({ id: 'later', createdAt: minute(2) })]
const newQuestion = question({ id: 'question-2', content: 'And at night?', createdAt: minute(3) })
const newAnswer = answer({ id: 'answer-2', replyTo: 'question-2', status: 'PENDING', createdAt: minute(4) })
const request = {
  workspaceId: 'workspace',
  conversationId: 'conversation',
  content: 'And at night?',
  askFrom: 'heron-1',
  trackingId: 'tracking',
  userMessageId: 'question',
}

let cache: QueryClient
const shown = () => flattenMessagePages(cache.getQueryData<MessageHistory>(key))
const ids = () => shown().map(({ id }) => id)
const message = (received: typeof newQuestion | typeof newAnswer, trackingId?: string) => ({
  kind: 'message' as const,
  conversationId: 'conversation',
  trackingId,
  message: received,
})

beforeEach(() => {
  cache = new QueryClient()
  cache.setQueryData(key, newHistory([earlier, ...oldTurn, ...later]))
})

test('a replaced turn shows at once, and comes back as it was when the service refuses', () => {
  const before = shown()
  const replacement = beginTurnReplacement(cache, 'sara', request)
  expect(shown()).toMatchObject([
    { id: 'earlier' },
    { id: 'question', content: 'And at night?', askFrom: 'heron-1' },
    { id: 'answer', content: '', status: 'PENDING', modelName: 'heron-1' },
  ])
  failTurnReplacement(cache, replacement, new ClientError('http', 'No', { status: 422 }))
  expect(shown()).toEqual(before)
  expect(reconcileTurnReplacement(cache, 'sara', message(newQuestion, 'tracking'))).toBeNull()
})

describe('whatever order the service speaks in, one history comes out', () => {
  type Step = 'deleted' | 'question' | 'answer' | 'response' | 'lost request' | 'stale read'

  async function run(order: Step[]) {
    let finishRead: (history: MessageHistory) => void = () => {}
    const queryFn = () => new Promise<MessageHistory>((resolve) => (finishRead = resolve))
    const replacement = beginTurnReplacement(cache, 'sara', request)
    const reading = cache.fetchQuery({ queryKey: key, queryFn })
    const receive = (event: TurnEvent, known?: typeof replacement) => {
      const fitted = reconcileTurnReplacement(cache, 'sara', event, known)
      if (fitted || event.kind === 'deleted' || !event.message) return
      mergeMessagesInCache(cache, 'sara', { conversationId: 'conversation', messages: [event.message] })
    }
    for (const step of order) {
      if (step === 'deleted') {
        const deletedMessageIds = new Set(['question', 'answer', 'later'])
        receive({ kind: 'deleted', conversationId: 'conversation', deletedMessageIds })
      } else if (step === 'question') receive(message(newQuestion, 'tracking'))
      else if (step === 'answer') receive(message(newAnswer))
      else if (step === 'response') {
        receive(message(newQuestion, 'tracking'), replacement)
        receive(message(newAnswer, 'tracking'), replacement)
        replacement.release()
      } else if (step === 'lost request')
        failTurnReplacement(cache, replacement, new ClientError('network', 'network'))
      else {
        finishRead(newHistory([earlier, ...oldTurn, ...later]))
        await reading
      }
    }
    return ids()
  }

  test.each<[string, Step[]]>([
    ['with a response', ['deleted', 'question', 'answer', 'response', 'stale read']],
    ['without one', ['deleted', 'question', 'answer', 'lost request', 'stale read']],
  ])('%s', async (_, steps) => {
    for (const order of permutations(steps)) {
      cache.setQueryData(key, newHistory([earlier, ...oldTurn, ...later]))
      expect(await run(order), order.join(', ')).toEqual(['earlier', 'question-2', 'answer-2'])
    }
  })
})
