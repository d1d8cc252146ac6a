import { ClientError } from '@api/ClientError'
import type { OmbrixClient } from '@api/client'
import { withDiagnostics } from '@api/supportMessage'
import { expect, it, vi } from 'vitest'
import { addTexts } from '@/foundation/i18n/i18n'
import { createSupportDesk } from './createSupportDesk'
import { supportErrorText } from './supportErrorText'
import { createSupportFeature, type SupportFeature } from './supportFeature'

const opening = withDiagnostics('No sound', ['User ID: 7'])
const messages = [
  { author_type: 'customer', content: opening },
  { author_type: 'human', content: 'A note', is_private: true },
  { author_type: 'human', content: 'Hello' },
]

function setUp(overrides: Partial<SupportFeature> = {}) {
  const api = {
    sendSupportMessage: vi.fn(async ({ ticketId }) => ({ ticket_id: ticketId ?? 'new' })),
    getSupportTickets: async () => ({ results: [{ status: 'snoozed', last_message: opening }] }),
    async getSupportThread(id: string) {
      if (id === 'foreign') throw new Error('Not found')
      return { ticket_id: id, messages }
    },
  }
  const desk = createSupportDesk({ ...createSupportFeature(api as unknown as OmbrixClient), ...overrides })
  return { api, desk, send: (ticketId: string | null) => desk.send({ body: 'Hi', traits: {}, ticketId }) }
}

it('sends each message to its own ticket, whichever was read last', async () => {
  const { desk, send } = setUp()
  await desk.readThread('a')
  expect(await send('b')).toMatchObject({ ticketId: 'b' })
  expect(await send(null)).toMatchObject({ ticketId: 'new' })
})

it.each([
  ['cannot be read', 'foreign', {}],
  ['does not become current', 'b', { currentTicketId: () => 'a' }],
])('sends nothing when the ticket %s', async (_, ticketId, overrides) => {
  const { api, desk, send } = setUp(overrides)
  await desk.readThread('a')
  await expect(send(ticketId)).rejects.toMatchObject({ code: 'SUPPORT_SEND_FAILED' })
  expect(api.sendSupportMessage).not.toHaveBeenCalled()
})

it('shows neither private notes nor diagnostic lines', async () => {
  const { desk } = setUp()
  expect((await desk.readThread('a')).messages.map(({ body }) => body)).toEqual(['No sound', 'Hello'])
  expect(await desk.listTickets()).toMatchObject([{ status: 'open', lastMessage: 'No sound' }])
})

it('gives up on a feature that never loads', async () => {
  const { desk, send } = setUp({ unavailableReason: () => 'starting' })
  expect(await desk.waitUntilReady(undefined, 0)).toEqual({ ready: false, reason: 'blocked' })
  await expect(desk.waitUntilReady(AbortSignal.abort('closed'))).rejects.toBe('closed')
  await expect(send(null)).rejects.toMatchObject({ code: 'SUPPORT_UNAVAILABLE' })
})

it.each([
  ['no-response', 'It may have arrived'],
  ['network', 'You are offline'],
])('tells a message that was never sent from one whose response was lost: %s', async (reason, text) => {
  vi.stubGlobal('navigator', { onLine: false })
  addTexts('fa', {
    'support-ticket-error-unsure': 'It may have arrived',
    'support-ticket-error-offline': 'You are offline',
  })
  const { send } = setUp({ sendMessage: () => Promise.reject(new ClientError('network', reason)) })
  expect(supportErrorText(await send(null).catch((error) => error))).toBe(text)
})
