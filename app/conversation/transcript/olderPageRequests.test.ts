import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createOlderPageRequests } from './olderPageRequests'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function reader() {
  const ask = vi.fn()
  const requests = createOlderPageRequests(ask)
  const state = { isWanted: true, isFetching: false, messageCount: 30 }
  const update = (changes: Partial<typeof state>) => requests.update({ ...Object.assign(state, changes) })
  update({})
  return { ask, requests, update }
}

test('each page is asked for once, the next one after a short rest', () => {
  const { ask, update } = reader()
  update({ isFetching: true })
  update({ messageCount: 60 })
  update({ isFetching: false })
  vi.advanceTimersByTime(149)
  expect(ask).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('a page that failed waits for a growing pause or for a scroll', () => {
  const { ask, requests, update } = reader()
  const fail = () => {
    update({ isFetching: true })
    update({ isFetching: false })
    vi.advanceTimersByTime(150)
  }
  fail()
  vi.advanceTimersByTime(999)
  expect(ask).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  expect(ask).toHaveBeenCalledTimes(2)

  fail()
  vi.advanceTimersByTime(1999)
  expect(ask).toHaveBeenCalledTimes(2)
  requests.scrolled()
  expect(ask).toHaveBeenCalledTimes(3)
})

test('an ask that starts no fetch releases the next one', () => {
  const { ask } = reader()
  vi.advanceTimersByTime(1999)
  expect(ask).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('nothing is asked while no older page is wanted', () => {
  const { ask, update } = reader()
  update({ isFetching: true })
  update({ isWanted: false, isFetching: false, messageCount: 60 })
  vi.advanceTimersByTime(60_000)
  expect(ask).toHaveBeenCalledTimes(1)
})
