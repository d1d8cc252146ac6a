import { isClientError } from '@api/ClientError'
import type { DeskTraits } from '@api/operations/support'
import type { SupportFeature } from './supportFeature'
import { toSupportReceipt, toSupportThread, toSupportTicket } from './supportRecords'

const READY_TIMEOUT_MS = 6000
const READY_POLL_MS = 150

export type SupportDeskStatus = { ready: true } | { ready: false; reason: string }
export type SupportDesk = ReturnType<typeof createSupportDesk>

export interface OutgoingSupportMessage {
  body: string
  traits: DeskTraits
  /** Null opens a new ticket. */
  ticketId: string | null
}

export class SupportDeskError extends Error {
  constructor(
    readonly code: 'SUPPORT_UNAVAILABLE' | 'SUPPORT_SEND_FAILED' | 'SUPPORT_READ_FAILED',
    message: string,
    cause?: unknown,
  ) {
    super(message, { cause })
  }

  /** For the retry policy. */
  get status() {
    return isClientError(this.cause) ? this.cause.status : undefined
  }
}

export function createSupportDesk(feature: SupportFeature) {
  function status(): SupportDeskStatus {
    const reason = feature.unavailableReason()
    return reason === null ? { ready: true } : { ready: false, reason }
  }

  async function waitUntilReady(
    signal?: AbortSignal,
    timeoutMs = READY_TIMEOUT_MS,
  ): Promise<SupportDeskStatus> {
    const deadline = Date.now() + timeoutMs
    while (true) {
      signal?.throwIfAborted()
      const now = status()
      if (now.ready || now.reason !== 'starting') return now
      if (Date.now() >= deadline) return { ready: false, reason: 'blocked' }
      await new Promise((resolve) => setTimeout(resolve, READY_POLL_MS))
    }
  }

  async function attempt<Result>(
    code: SupportDeskError['code'],
    message: string,
    work: () => Promise<Result>,
  ) {
    if (!status().ready)
      throw new SupportDeskError('SUPPORT_UNAVAILABLE', 'The support desk is not available in this browser.')
    try {
      return await work()
    } catch (cause) {
      throw new SupportDeskError(code, message, cause)
    }
  }

  async function sendToTicket({ body, traits, ticketId }: OutgoingSupportMessage) {
    const isElsewhere = () => ticketId !== null && feature.currentTicketId() !== ticketId
    if (isElsewhere()) await feature.getMessages(ticketId!)
    // Another ticket may have been opened meanwhile, which must not get the reply.
    if (isElsewhere()) throw new Error('Another ticket is current')
    return toSupportReceipt(await feature.sendMessage(body, traits, ticketId === null))
  }

  return {
    status,
    waitUntilReady,
    send: (message: OutgoingSupportMessage) =>
      attempt('SUPPORT_SEND_FAILED', 'The support message could not be sent.', () => sendToTicket(message)),
    listTickets: () =>
      attempt('SUPPORT_READ_FAILED', 'Your support conversations could not be loaded.', async () => {
        const { results = [] } = await feature.getTickets()
        return results.map(toSupportTicket)
      }),
    readThread: (ticketId: string) =>
      attempt('SUPPORT_READ_FAILED', 'This support conversation could not be loaded.', async () =>
        toSupportThread(await feature.getMessages(ticketId)),
      ),
    /** Errors are ignored, since only the unread count is affected. */
    markRead: (ticketId: string) => feature.markAsRead(ticketId).catch(() => {}),
    resetSession: () => feature.reset(),
  }
}
