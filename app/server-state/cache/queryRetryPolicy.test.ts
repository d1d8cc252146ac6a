import { ClientError } from '@api/ClientError'
import { expect, test } from 'vitest'
import { queryRetryPolicy } from './queryRetryPolicy'

test.each([
  ['a refusal', new ClientError('http', 'x', { status: 404 }), 1],
  ['a server fault', new ClientError('http', 'x', { status: 503 }), 3],
  ['no connection', new ClientError('network', 'x'), 3],
  ['a reported failure without a status', new ClientError('application', 'x'), 1],
  ['a reported failure with one', new ClientError('application', 'x', { status: 500 }), 3],
  ['a wrong set-up', new ClientError('configuration', 'x'), 1],
  ['a plain error with a refusing status', { statusCode: 403 }, 1],
  ['too many requests', new ClientError('http', 'x', { status: 429 }), 1],
  ['any other error', new Error('x'), 3],
  ['a cancelled request', new DOMException('x', 'AbortError'), 1],
])('%s is tried %i times', (_, error, attempts) => {
  let made = 1
  while (queryRetryPolicy(made - 1, error)) made++
  expect(made).toBe(attempts)
})
