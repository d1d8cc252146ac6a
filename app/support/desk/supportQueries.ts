import { useService } from '@/foundation/runtime/services'
import { readAgain } from '@/server-state/cache/readAgain'
import { usePrivateMutation } from '@/server-state/cache/usePrivateMutation'
import { usePrivateQuery } from '@/server-state/cache/usePrivateQuery'
import { userPart } from '@/server-state/query-keys/queryKeyParts'
import type { OutgoingSupportMessage } from './createSupportDesk'
import type { SupportThread, SupportTicket } from './supportRecords'
import { useSupportDesk } from './useSupportDesk'

/** There are no support events, so active queries are polled while the page is visible. */
const POLLED = {
  follows: ['support-ticket'],
  staleMinutes: 0,
  refetchInterval: ({ state }: { state: { data: unknown } }) => state.data !== undefined && 5000,
} as const

export const SUPPORT_SEND_KEY = ['support', 'send']

const supportQueryKeys = {
  tickets: (uid: string) => ['support', userPart(uid), 'tickets'],
  thread: (uid: string, ticketId: string) => ['support', userPart(uid), 'thread', ticketId],
}

export function useSupportTicketsQuery() {
  const desk = useSupportDesk()
  return usePrivateQuery<SupportTicket[]>({}, (uid) => ({
    queryKey: supportQueryKeys.tickets(uid),
    read: () => desk.listTickets(),
    ...POLLED,
  }))
}

export function useSupportThreadQuery(ticketId: string) {
  const desk = useSupportDesk()
  return usePrivateQuery<SupportThread>({}, (uid) => ({
    queryKey: supportQueryKeys.thread(uid, ticketId),
    read: () => desk.readThread(ticketId),
    ...POLLED,
  }))
}

export function useSupportSendMutation() {
  const desk = useSupportDesk()
  const queryClient = useService('$queryClient')
  return usePrivateMutation({
    mutationKey: SUPPORT_SEND_KEY,
    request: (_, message: OutgoingSupportMessage) => desk.send(message),
    succeed: (uid, { ticketId }) =>
      readAgain(queryClient, { queryKey: supportQueryKeys.thread(uid, ticketId) }),
  })
}

export function useSupportMarkReadMutation() {
  const desk = useSupportDesk()
  return usePrivateMutation<string>({
    request: (_, ticketId) => desk.markRead(ticketId),
  })
}
