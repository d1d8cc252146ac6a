import { beforeEach, expect, test, vi } from 'vitest'
import { createFakeSocket } from '../testing/fakeSocket'
import { createRealtimeConnectionController } from './connectionController'
import { createRealtimeSocket, type RealtimeSocket } from './realtimeSocket'

type Authorise = (answer: (payload: object) => void) => void

let fake: ReturnType<typeof createFakeSocket>
let authorise: Authorise
let connection: RealtimeSocket
const getToken = vi.fn<(options: { forceRefresh: boolean }) => Promise<string>>()

beforeEach(() => {
  fake = createFakeSocket()
  getToken.mockReset().mockResolvedValue('token')
  connection = createRealtimeSocket({
    endpoint: 'http://service',
    getToken,
    createSocket: (_endpoint, options) => {
      authorise = options.auth as Authorise
      return fake as never
    },
  })
})

const settle = () => new Promise((resolve) => setTimeout(resolve))

test('a slow token never authorises a later attempt', async () => {
  let deliver: (token: string) => void = () => {}
  getToken.mockReturnValueOnce(new Promise((resolve) => (deliver = resolve)))
  const [first, second, third] = [vi.fn(), vi.fn(), vi.fn()]
  authorise(first)
  authorise(second)
  deliver('old')
  await settle()
  expect(first).not.toHaveBeenCalled()
  expect(second).toHaveBeenCalledWith({ Authorization: 'Bearer token' })
  authorise(third)
  connection.disconnect()
  await settle()
  expect(third).not.toHaveBeenCalled()
})

test('without a token the service is asked all the same, and decides', async () => {
  getToken.mockRejectedValue(new Error('expired'))
  const answer = vi.fn()
  authorise(answer)
  await settle()
  expect(answer).toHaveBeenCalledWith({})
})

test('a rejected token is renewed once, and the connection opened again at once', () => {
  connection.connect()
  fake.receive('connect')
  fake.receive('unauthorized')
  fake.receive('unauthorized')
  fake.receive('disconnect')
  expect(connection.status.value).toBe('connecting')
  expect(fake.opened).toBe(2)
  authorise(() => {})
  authorise(() => {})
  expect(getToken.mock.calls).toEqual([[{ forceRefresh: true }], [{ forceRefresh: false }]])
  fake.receive('unauthorized')
  fake.receive('disconnect')
  expect(fake.opened).toBe(2)
})

test('the connection follows the user, and opens again when the service has closed it', () => {
  vi.useFakeTimers()
  const controller = createRealtimeConnectionController(connection)
  controller.onSettledUid(null)
  expect(fake.opened).toBe(0)
  controller.onSettledUid('sara')
  fake.receive('connect')
  controller.onSettledUid(null)
  expect(fake.connected).toBe(true)
  controller.onSettledUid('omid')
  expect(fake).toMatchObject({ connected: false, opened: 2 })

  fake.receive('connect')
  fake.active = false
  fake.receive('disconnect')
  vi.advanceTimersByTime(1_000)
  expect(fake.opened).toBe(3)
  fake.receive('connect_error')
  vi.advanceTimersByTime(1_999)
  expect(fake.opened).toBe(3)
  vi.advanceTimersByTime(1)
  expect(fake.opened).toBe(4)

  controller.onSettledUid('')
  vi.advanceTimersByTime(600_000)
  expect(fake.opened).toBe(4)
  vi.useRealTimers()
})
