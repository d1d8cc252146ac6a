/*
 * Keeps sent mails in memory and renders them as a page, so links and codes can be picked up
 * without a mail server. The list is lost on a restart.
 */
import { html } from 'hono/html'

interface Mail {
  to: string
  kind: 'code' | 'reset-link' | 'notice' | 'invitation'
  text?: string
  code?: string
  link?: string
  sentAt: Date
}

const KEPT_MAILS = 100
const SUBJECTS: Record<Mail['kind'], string> = {
  code: 'Your verification code',
  'reset-link': 'Set a new password',
  notice: 'Someone tried to sign up with your address',
  invitation: 'You are invited to a workspace',
}
/**
 * A new kind of mail that carries a link needs its label here; the `Partial` type will not ask for
 * it.
 */
const LINK_LABELS: Partial<Record<Mail['kind'], string>> = {
  'reset-link': 'Choose a new password',
  invitation: 'Open the invitation',
}

export type Outbox = ReturnType<typeof createOutbox>

/** Replaces a mail server. Sent mails can be read on a page of the service. */
export function createOutbox() {
  const mails: Mail[] = []
  return {
    send(mail: Omit<Mail, 'sentAt'>) {
      // Newest first, which the page promises and the trimming below relies on. Addresses are
      // stored in lower case because `mailsTo` compares them that way.
      mails.unshift({ ...mail, to: mail.to.toLowerCase(), sentAt: new Date() })
      // Cuts off the oldest: 101 mails become 100. Without `Math.min`, 3 mails would be stretched
      // to 100 with empty slots.
      mails.length = Math.min(mails.length, KEPT_MAILS)
    },
    mailsTo: (address: string) => mails.filter((mail) => mail.to === address.toLowerCase()),
    page: () => outboxPage(mails),
  }
}

/**
 * The `html` tag escapes inserted strings, so a mail's text cannot become markup, while nested
 * `html` pieces are inserted as they are.
 */
const outboxPage = (mails: Mail[]) => html`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Outbox</title>
    <link rel="stylesheet" href="/local-pages.css" />
  </head>
  <body>
    <main>
      <h1>Outbox</h1>
      <p>No mail leaves this machine. What would have been sent is listed here, newest first.</p>
      ${mails.length === 0 ? html`<p><em>Nothing yet.</em></p>` : ''}
      ${mails.map(
        (mail) => html`<article data-to="${mail.to}">
          <h2>${SUBJECTS[mail.kind]}</h2>
          <p><small>To ${mail.to}, ${mail.sentAt.toLocaleTimeString('en')}</small></p>
          ${mail.text ? html`<p class="text">${mail.text}</p>` : ''}
          ${mail.code ? html`<p class="code">${mail.code}</p>` : ''}
          ${mail.link ? html`<p><a href="${mail.link}">${LINK_LABELS[mail.kind]}</a></p>` : ''}
        </article>`,
      )}
    </main>
  </body>
</html>`
