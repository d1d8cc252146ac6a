/*
 * Puts the sign-in endpoints and the local helper pages into one Hono app. Listed paths go to
 * Better Auth, while the other routes issue bot-check tokens, show the outbox and play the part of
 * a social provider. In that last flow the page receives a `state`, the form posts it back with a
 * choice, and the browser is redirected to the callback that Better Auth serves. `botCheck` and
 * `accounts` must be the very objects that `createAuth` was given, because what is issued here is
 * redeemed there.
 */
import { Hono } from 'hono'
import type { BotCheck } from './botCheck'
import type { Auth } from './createAuth'
import type { Outbox } from './outbox'
import type { LocalAccounts } from './socialAccounts'
import { continueAsPage } from './socialAccounts'

interface AuthRoutes {
  auth: Auth
  outbox: Outbox
  botCheck: BotCheck
  accounts: LocalAccounts
}

/** Only these endpoints of Better Auth are served. */
const SERVED = {
  GET: [
    'get-session',
    'token',
    '.well-known/jwks.json',
    'reset-password/:token',
    'callback/:provider',
    'error',
  ],
  POST: [
    'sign-up/email',
    'sign-in/email',
    'sign-in/social',
    'sign-out',
    'request-password-reset',
    'reset-password',
    'email-otp/send-verification-otp',
    'email-otp/verify-email',
    'electron/transfer-user',
    'electron/token',
  ],
}

export function authRoutes({ auth, outbox, botCheck, accounts }: AuthRoutes) {
  const app = new Hono()
  for (const [method, paths] of Object.entries(SERVED)) {
    // The untouched request is passed on, since Better Auth does its own routing; a pattern such
    // as `:token` merely decides whether the request gets that far.
    for (const path of paths) app.on(method, `/auth/${path}`, (context) => auth.handler(context.req.raw))
  }
  return app
    .post('/bot-check', (context) => context.json({ value: botCheck.issue() }))
    .get('/outbox', (context) => context.html(outbox.page()))
    .get('/local-pages.css', (context) => context.body(PAGE_STYLE, 200, { 'content-type': 'text/css' }))
    .get('/continue-as/:provider', (context) => {
      const page = continueAsPage(context.req.param('provider'), context.req.query('state') ?? '')
      return page ? context.html(page) : context.notFound()
    })
    .post('/continue-as/:provider', async (context) => {
      const form = await context.req.parseBody()
      // `state` goes back as it came, so that the callback can match the answer to the sign-in
      // that began it.
      const answer = new URLSearchParams({ state: String(form.state ?? '') })
      // A choice other than "accept", or none, counts as a refusal and creates no code.
      if (form.choice === 'accept') answer.set('code', accounts.accept(String(form.email), String(form.name)))
      else answer.set('error', 'access_denied')
      // Status 303 makes the browser follow the POST with a GET, the method under which the
      // callback is served. Encoding keeps a slash in the provider's name from changing the path.
      return context.redirect(
        `/auth/callback/${encodeURIComponent(context.req.param('provider'))}?${answer}`,
        303,
      )
    })
}

/**
 * Shared by the local pages through `/local-pages.css`. The selector for the accept button relies
 * on the same value that the POST route compares `form.choice` with.
 */
const PAGE_STYLE = `
:root { color-scheme: light dark; --accent: #3c44ff; --line: color-mix(in srgb, currentColor 16%, transparent); }
body { margin: 0; font: 14px/1.5 system-ui, sans-serif; }
main { max-width: 26rem; margin: 12vh auto 4rem; padding: 0 1.25rem; }
h1 { font-size: 1.5rem; } h2 { margin: 0; font-size: 1rem; }
article { padding: 1rem 0; border-top: 1px solid var(--line); }
.text { white-space: pre-line; unicode-bidi: plaintext; overflow-wrap: anywhere; }
.code { font: 600 1.75rem ui-monospace, monospace; letter-spacing: .2em; margin: .25rem 0; }
label { display: block; margin: 1rem 0; }
input { display: block; box-sizing: border-box; width: 100%; margin-top: .25rem; padding: .7rem; font: inherit; border: 1px solid var(--line); border-radius: 12px; }
button { width: 100%; margin-top: .5rem; padding: .7rem; font: inherit; border: 1px solid var(--line); border-radius: 12px; background: none; cursor: pointer; }
button[value=accept] { background: var(--accent); color: white; }
`
