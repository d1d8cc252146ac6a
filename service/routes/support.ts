import { operations } from '../../api/operations'
import type { DeskTicket } from '../../api/operations/support'
import { checkContent } from '../checkInput'
import { route } from '../route'
import { requireTicket, writeToSupport } from '../support'

interface TicketMessageRow {
  id: string
  content: string
  author: string
  authorName: string
  isPrivate: number
  createdAt: string
}

export const routes = [
  route(operations.getSupportTickets, ({ store, user }) => ({
    results: store.all<DeskTicket>(
      `SELECT tickets.id, status, tickets.createdAt AS created_at, content AS last_message, last.createdAt AS last_message_at,
         (SELECT count(*) FROM ticket_messages WHERE ticketId = tickets.id AND isRead = 0) AS unread_count
       FROM tickets JOIN ticket_messages AS last ON last.position =
         (SELECT max(position) FROM ticket_messages WHERE ticketId = tickets.id AND isPrivate = 0)
       WHERE userId = ? ORDER BY last.position DESC`,
      user.uid,
    ),
  })),
  route(operations.getSupportThread, ({ store, user, params: { ticketId } }) => {
    const { status } = requireTicket(store, ticketId, user.uid)
    const rows = store.all<TicketMessageRow>(
      'SELECT * FROM ticket_messages WHERE ticketId = ? ORDER BY position',
      ticketId,
    )
    const messages = rows.map((row) => ({
      id: row.id,
      content: row.content,
      author_type: row.author,
      author_name: row.authorName,
      created_at: row.createdAt,
      is_private: Boolean(row.isPrivate),
    }))
    return { ticket_id: ticketId, ticket_status: status, messages }
  }),
  route(operations.sendSupportMessage, ({ user, body, ...services }) =>
    writeToSupport(
      services,
      { ...user, name: body.traits?.name ?? user.name },
      checkContent(body.content),
      body.ticketId ?? null,
    ),
  ),
  route(operations.markSupportTicketRead, ({ store, user, params: { ticketId } }) => {
    requireTicket(store, ticketId, user.uid)
    store.run('UPDATE ticket_messages SET isRead = 1 WHERE ticketId = ?', ticketId)
  }),
]
