import type { DeskReceipt } from '../api/operations/support'
import { withoutDiagnostics } from '../api/supportMessage'
import { isPersian } from './isPersian'
import { ServiceError, type Services, type ServiceUser } from './route'
import type { Store } from './store'

interface TicketMessage {
  content: string
  author: string
  authorName: string
  isPrivate?: number
  isRead?: number
  createdAt?: string
}

export const STAFF = { author: 'human', authorName: 'نگار از پشتیبانی' }

export function requireTicket(store: Store, id: string, uid: string) {
  const ticket = store.one<{ status: string }>(
    'SELECT status FROM tickets WHERE id = ? AND userId = ?',
    id,
    uid,
  )
  if (!ticket) throw new ServiceError(404, 'TICKET_NOT_FOUND')
  return ticket
}

export function writeToSupport(
  services: Pick<Services, 'store' | 'pace'>,
  user: ServiceUser,
  content: string,
  ticketId: string | null,
): DeskReceipt {
  const { store, pace } = services
  const createdAt = new Date().toISOString()
  const id = ticketId ?? crypto.randomUUID()
  if (ticketId) requireTicket(store, ticketId, user.uid)
  else store.insert('tickets', { id, userId: user.uid, status: 'new', createdAt })
  const message = addTicketMessage(store, id, { content, author: 'customer', authorName: user.name })
  store.afterCommit(() => setTimeout(() => replyAsStaff(store, id), 5000 * pace).unref())
  return {
    ticket_id: id,
    message_id: message,
    ticket_status: requireTicket(store, id, user.uid).status,
    created_at: createdAt,
  }
}

function replyAsStaff(store: Store, ticketId: string) {
  if (!store.isOpen()) return
  const opening = store.one<{ content: string }>(
    'SELECT content FROM ticket_messages WHERE ticketId = ? ORDER BY position',
    ticketId,
  )!
  addTicketMessage(store, ticketId, { ...STAFF, content: 'Sample note, only for the staff.', isPrivate: 1 })
  const content = isPersian(withoutDiagnostics(opening.content))
    ? 'پیامتان رسید، ممنون که نوشتید. این پاسخ نمونه خودکار است؛ پشتیبان واقعی همین‌جا جواب می‌دهد.'
    : 'Your message has arrived, thank you for writing. This sample reply is automatic; a real person would answer here.'
  addTicketMessage(store, ticketId, { ...STAFF, content, isRead: 0 })
  store.update('tickets', ticketId, { status: 'open' })
}

export function addTicketMessage(store: Store, ticketId: string, message: TicketMessage) {
  const id = crypto.randomUUID()
  store.insert('ticket_messages', { id, ticketId, createdAt: new Date().toISOString(), ...message })
  return id
}
