import { expect, it } from 'vitest'
import { withDiagnostics } from '../../api/supportMessage'
import { startTestService } from '../testing/startTestService'

it('answers a support ticket, which nobody else can read', async () => {
  const { as } = await startTestService({ pace: 0.001 })
  const mina = as('mina')
  const { ticket_id } = await mina.sendSupportMessage({ content: 'سلام، صدا ندارم', ticketId: null })
  await expect
    .poll(async () => (await mina.getSupportTickets()).results)
    .toMatchObject([
      { id: ticket_id, status: 'open', unread_count: 1, last_message: expect.stringContaining('نمونه') },
    ])
  await mina.markSupportTicketRead(ticket_id)
  expect((await mina.getSupportTickets()).results[0]!.unread_count).toBe(0)
  const { messages } = await mina.getSupportThread(ticket_id)
  expect(messages.map((message) => [message.author_type, message.is_private])).toEqual([
    ['customer', false],
    ['human', true],
    ['human', false],
  ])
  await expect(as('omid').getSupportThread(ticket_id)).rejects.toMatchObject({ status: 404 })
  expect((await as('omid').getSupportTickets()).results).toEqual([])
})

it("replies in the language of the ticket's text, not of its diagnostics", async () => {
  const { as } = await startTestService({ pace: 0.001 })
  const content = withDiagnostics('There is no sound', ['Account: مینا رستمی'])
  await as('mina').sendSupportMessage({ content, ticketId: null })
  await expect
    .poll(async () => (await as('mina').getSupportTickets()).results[0]!.last_message)
    .toContain('sample reply')
})
