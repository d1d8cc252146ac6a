import type { DeskReceipt, DeskThread, DeskTicket } from '@api/operations/support'
import { withoutDiagnostics } from '@api/supportMessage'

const STATUSES = ['new', 'open', 'pending', 'on_hold', 'resolved'] as const

export type SupportTicketStatus = (typeof STATUSES)[number]
export type SupportTicket = ReturnType<typeof toSupportTicket>
export type SupportThread = ReturnType<typeof toSupportThread>
export type SupportMessage = SupportThread['messages'][number]

export const toSupportTicket = (ticket: DeskTicket) => ({
  id: ticket.id,
  status: toStatus(ticket.status),
  lastMessage: withoutDiagnostics(ticket.last_message ?? ''),
  lastMessageAt: ticket.last_message_at || undefined,
  createdAt: ticket.created_at,
  unreadCount: ticket.unread_count ?? 0,
})

export const toSupportThread = ({ ticket_id, ticket_status, messages = [] }: DeskThread) => ({
  ticketId: ticket_id,
  status: toStatus(ticket_status),
  messages: messages
    .filter((message) => !message.is_private)
    .map((message, index) => ({
      id: message.id,
      isOwn: message.author_type === 'customer',
      authorName: message.author_name,
      body: index === 0 ? withoutDiagnostics(message.content) : message.content,
      createdAt: message.created_at,
    })),
})

export const toSupportReceipt = (receipt: DeskReceipt) => ({
  ticketId: receipt.ticket_id,
  messageId: receipt.message_id,
  status: toStatus(receipt.ticket_status),
  createdAt: receipt.created_at,
})

/** A ticket's status as shown to the user. */
export function supportTicketStage({ status, messages }: Pick<SupportThread, 'status' | 'messages'>) {
  if (status === 'resolved') return 'resolved'
  if (messages.at(-1)?.isOwn === false) return 'answered'
  return status === 'new' ? 'received' : 'in-review'
}

const toStatus = (text: string): SupportTicketStatus => STATUSES.find((status) => status === text) ?? 'open'
