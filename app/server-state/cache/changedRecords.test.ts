import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mockApi, startSignedInApp, use } from '../testing/signedInApp'
import { changedRecordsOf } from './changedRecords'
import { usePrivateQuery } from './usePrivateQuery'

const READ_MS = 50

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A number of memories, as the service and as the screen has it. */
async function start() {
  const { mark } = changedRecordsOf(startSignedInApp().queryClient)
  mockApi()
  const service = { memories: 1, reads: 0 }
  const { data, readNow } = use(() =>
    usePrivateQuery<number>({}, () => ({
      queryKey: ['brain', 'sara', 'count'],
      follows: ['brain-entry'],
      async read() {
        service.reads++
        const { memories } = service
        await new Promise((resolve) => setTimeout(resolve, READ_MS))
        return memories
      },
    })),
  )
  const save = () => {
    service.memories++
    mark(['brain', 'brain-entry'])
  }
  return { mark, service, data, readNow, save }
}

test('a count is read again after a change of what it counts, and of nothing else', async () => {
  const { mark, service, data, save } = await start()
  await vi.advanceTimersByTimeAsync(READ_MS)
  mark(['folder', 'message'])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(service.reads).toBe(1)
  save()
  await vi.advanceTimersByTimeAsync(200)
  expect([data.value, service.reads]).toEqual([2, 2])
})

test('a change during a request is not taken for read', async () => {
  const { data, save } = await start()
  await vi.advanceTimersByTimeAsync(READ_MS / 2)
  save()
  await vi.advanceTimersByTimeAsync(READ_MS)
  expect(data.value).toBe(1)
  await vi.advanceTimersByTimeAsync(200)
  expect(data.value).toBe(2)
})

test('a change while a form reads its record again is not taken for read', async () => {
  const { data, readNow, save } = await start()
  await vi.advanceTimersByTimeAsync(READ_MS)
  void readNow()
  await vi.advanceTimersByTimeAsync(READ_MS / 2)
  save()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(data.value).toBe(2)
})

test('many changes cost few reads, and the last one is seen', async () => {
  const { service, data, save } = await start()
  for (let changes = 0; changes < 200; changes++) {
    save()
    await vi.advanceTimersByTimeAsync(45)
  }
  expect(service.reads).toBeLessThan(8)
  await vi.advanceTimersByTimeAsync(5_000)
  expect(data.value).toBe(201)
})
