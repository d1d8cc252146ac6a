import { expect, test, vi } from 'vitest'
import { createCallQueue, MAX_QUEUED_CALLS } from './callQueue'

test('calls wait in order for the library, up to a limit', () => {
  const queue = createCallQueue<number[]>()
  for (let index = 0; index < 1000; index++) queue.run((received) => received.push(index))
  const received: number[] = []
  queue.connect(received)
  queue.run((library) => library.push(-1))
  expect(received).toEqual([...Array(MAX_QUEUED_CALLS).keys(), -1])
})

test('a library that throws fails neither its caller nor later calls', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const queue = createCallQueue<string[]>()
  const fail = () => {
    throw new Error('blocked')
  }
  queue.run(fail)
  queue.run((received) => received.push('queued'))
  const received: string[] = []
  queue.connect(received)
  queue.run(fail)
  expect(received).toEqual(['queued'])
})
