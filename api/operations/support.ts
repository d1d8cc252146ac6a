import { count, flag, id, listOf, record, text, time } from '../checks'
import { change, operation } from '../operation'

/** Records of a third-party support service, with its field names. */
export interface DeskTicket {
  id: string
  status: string
  last_message: string
  last_message_at: string
  created_at: string
  unread_count: number
}

interface DeskMessage {
  id: string
  content: string
  /** `customer` for the person's own. */
  author_type: string
  author_name: string
  created_at: string
  /** A note among the staff. */
  is_private: boolean
}

export interface DeskThread {
  ticket_id: string
  ticket_status: string
  /** Oldest first. */
  messages: DeskMessage[]
}

export interface DeskReceipt {
  ticket_id: string
  message_id: string
  ticket_status: string
  created_at: string
}

/** Tells the staff who writes. */
export interface DeskTraits {
  name?: string
  email?: string
}

const ticket = record<DeskTicket>({
  id,
  status: text,
  last_message: text,
  last_message_at: time,
  created_at: time,
  unread_count: count,
})
const message = record<DeskMessage>({
  id,
  content: text,
  author_type: text,
  author_name: text,
  created_at: time,
  is_private: flag,
})
const thread = record<DeskThread>({ ticket_id: id, ticket_status: text, messages: listOf(message) })
const receipt = record<DeskReceipt>({ ticket_id: id, message_id: id, ticket_status: text, created_at: time })

const one = (ticketId: string) => ({ params: { ticketId } })

export const supportOperations = {
  getSupportTickets: operation(record({ results: listOf(ticket) }))('GET', '/support/tickets', () => ({})),
  getSupportThread: operation(thread)('GET', '/support/tickets/:ticketId', one),
  /** Without a ticket it opens a new one. */
  sendSupportMessage: change(['support-ticket'], receipt, { isCreation: true })(
    'POST',
    '/support/messages',
    (body: { content: string; ticketId: string | null; traits?: DeskTraits }) => ({ body }),
  ),
  markSupportTicketRead: change(['support-ticket'])('POST', '/support/tickets/:ticketId/read', one),
}
