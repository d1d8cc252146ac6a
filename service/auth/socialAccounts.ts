import { genericOAuth } from 'better-auth/plugins'
import { html } from 'hono/html'

interface SocialAccount {
  id: string
  email: string
  name: string
}

const PROVIDERS: Record<string, string> = { 'google-zorvan': 'Google', 'github-zorvan': 'GitHub' }

export type LocalAccounts = ReturnType<typeof createLocalAccounts>

/** Holds the account chosen on the "continue as" page until the sign-in reads it once. */
export function createLocalAccounts() {
  const accepted = new Map<string, SocialAccount>()
  return {
    accept(email: string, name: string) {
      const code = crypto.randomUUID()
      accepted.set(code, { id: email.toLowerCase(), email: email.toLowerCase(), name })
      return code
    },
    collect(code: string) {
      const account = accepted.get(code)
      accepted.delete(code)
      return account
    },
  }
}

export const localSocialProviders = (serviceOrigin: string, accounts: LocalAccounts) =>
  genericOAuth({
    config: Object.entries(PROVIDERS).map(([providerId, name]) => ({
      providerId,
      name,
      clientId: 'zorvan',
      authorizationUrl: `${serviceOrigin}/continue-as/${providerId}`,
      getToken: async ({ code }) => ({ accessToken: code }),
      getUserInfo: async ({ accessToken }) => {
        const account = accounts.collect(accessToken ?? '')
        return account ? { ...account, emailVerified: true } : null
      },
    })),
  })

/** The page that stands in for the provider's own: it only ever returns to the sign-in that opened it. */
export function continueAsPage(providerId: string, state: string) {
  const provider = PROVIDERS[providerId]
  if (!provider || !state) return undefined
  return html`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Continue with ${provider}</title>
    <link rel="stylesheet" href="/local-pages.css" />
  </head>
  <body>
    <main>
      <h1>Continue with ${provider}</h1>
      <p>This local page stands in for ${provider}. Say who you are; nothing is sent anywhere.</p>
      <form method="post">
        <input type="hidden" name="state" value="${state}" />
        <label>Name <input name="name" required value="Sara Karimi" autocomplete="off" /></label>
        <label>E-mail <input name="email" type="email" required value="sara.karimi@example.com" autocomplete="off" /></label>
        <button name="choice" value="accept">Continue</button>
        <button name="choice" value="cancel" formnovalidate>Cancel</button>
      </form>
    </main>
  </body>
</html>`
}
