import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createTypingTracker } from './typingTracker'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function tracker(workspaceMemberCount = 2) {
  const sent: string[] = []
  let names: string[] = []
  const typing = createTypingTracker({
    context: () => ({ conversationId: 'c', currentUserId: 'me', workspaceMemberCount }),
    emit: ({ conversationId }) => sent.push(conversationId),
    onUsersChanged: (users) => {
      names = [...users.values()]
    },
  })
  const receive = (userId: string, conversationId = 'c') =>
    typing.receive({ conversationId, userId, userName: userId.toUpperCase() })
  return { typing, sent, receive, names: () => names.join() }
}

test('somebody counts as typing for three seconds after each notice', () => {
  const { receive, names } = tracker()
  receive('me')
  receive('a', 'other')
  expect(names()).toBe('')
  receive('a')
  vi.advanceTimersByTime(2500)
  receive('a')
  vi.advanceTimersByTime(2999)
  expect(names()).toBe('A')
  vi.advanceTimersByTime(1)
  expect(names()).toBe('')
})

test('nobody is typing any more what has arrived', () => {
  const { typing, receive, names } = tracker()
  receive('a')
  receive('b')
  typing.remove('a')
  expect(names()).toBe('B')
})

test('own typing is told once a second, and to nobody when alone', () => {
  const { typing, sent } = tracker()
  typing.notifyTyping()
  vi.advanceTimersByTime(999)
  typing.notifyTyping()
  expect(sent).toHaveLength(1)
  vi.advanceTimersByTime(1)
  typing.notifyTyping()
  expect(sent).toHaveLength(2)
  expect(tracker(1).typing.notifyTyping()).toBe(false)
})
