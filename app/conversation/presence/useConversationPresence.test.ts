import { expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { provideService } from '@/foundation/runtime/services'
import type { RealtimeClient } from '@/server-state/realtime/useRealtime'
import { createFakeSocket } from '@/server-state/testing/fakeSocket'
import { startSignedInApp, use } from '@/server-state/testing/signedInApp'
import { useConversationPresence } from './useConversationPresence'

test('short visits leave one note per user and message', () => {
  vi.useFakeTimers()
  startSignedInApp()
  const channel = createFakeSocket()
  provideService('$realtime', { channel } as unknown as RealtimeClient)
  let tail = 'question'
  const { presenceEvents } = use(() =>
    useConversationPresence({
      conversationId: shallowRef('plans'),
      tailMessageId: () => tail,
      memberCount: () => 3,
    }),
  )
  const visit = (userId: string) => {
    const user = { conversationId: 'plans', userId, userName: userId }
    channel.receive('conversation:user_joined', user)
    channel.receive('conversation:user_left', user)
    vi.advanceTimersByTime(10_000)
  }
  for (const userId of ['omid', 'kian', 'omid']) visit(userId)
  tail = 'answer'
  visit('kian')
  expect(presenceEvents.value.map(({ userName, action }) => `${userName} ${action}`)).toEqual([
    'kian left',
    'omid left',
    'kian left',
  ])
  vi.useRealTimers()
})
