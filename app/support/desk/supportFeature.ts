import type { OmbrixClient } from '@api/client'
import type { DeskReceipt, DeskThread, DeskTicket, DeskTraits } from '@api/operations/support'

/** The API of a support service. Messages go to its current ticket. */
export interface SupportFeature {
  /** Null when it is available; `starting` while it loads. */
  unavailableReason(): string | null
  currentTicketId(): string | null
  sendMessage(body: string, traits: DeskTraits, isNewTicket: boolean): Promise<DeskReceipt>
  getTickets(): Promise<{ results?: DeskTicket[] }>
  /** Also makes the ticket the current one. */
  getMessages(ticketId: string): Promise<DeskThread>
  markAsRead(ticketId: string): Promise<void>
  reset(): void
}

/** The support operations of the application's own service. */
export function createSupportFeature(api: OmbrixClient): SupportFeature {
  let currentTicketId: string | null = null
  return {
    unavailableReason: () => null,
    currentTicketId: () => currentTicketId,
    sendMessage: (content, traits, isNewTicket) =>
      api.sendSupportMessage({ content, traits, ticketId: isNewTicket ? null : currentTicketId }),
    getTickets: () => api.getSupportTickets(),
    async getMessages(ticketId) {
      const thread = await api.getSupportThread(ticketId)
      currentTicketId = ticketId
      return thread
    },
    markAsRead: (ticketId) => api.markSupportTicketRead(ticketId),
    reset() {
      currentTicketId = null
    },
  }
}
