import type { BetterAuthPlugin } from 'better-auth'
import { APIError, createAuthMiddleware } from 'better-auth/api'

const MAX_TRIES = 5
const PAUSE_MS = 60_000

/** Limits sign-in attempts per e-mail address, whether it exists or not. */
export function signInTries(now: () => number = Date.now) {
  const tries = new Map<string, { count: number; until: number }>()
  const addressOf = (context: { body?: { email?: unknown } }) =>
    String(context.body?.email ?? '').toLowerCase()
  const matcher = (context: { path?: string }) => context.path === '/sign-in/email'
  const plugin: BetterAuthPlugin = {
    id: 'sign-in-tries',
    hooks: {
      before: [
        {
          matcher,
          // Counts before the password is checked, since many may be tried at once.
          handler: createAuthMiddleware(async (context) => {
            for (const [address, entry] of tries) if (entry.until <= now()) tries.delete(address)
            const address = addressOf(context)
            const count = (tries.get(address)?.count ?? 0) + 1
            if (count > MAX_TRIES)
              throw new APIError('TOO_MANY_REQUESTS', {
                code: 'TOO_MANY_ATTEMPTS',
                message: 'Too many attempts. Wait a minute and try again.',
              })
            tries.set(address, { count, until: now() + PAUSE_MS })
          }),
        },
      ],
      after: [
        {
          matcher,
          handler: createAuthMiddleware(async (context) => {
            if (!(context.context.returned instanceof APIError)) tries.delete(addressOf(context))
          }),
        },
      ],
    },
  }
  return { plugin, forgive: (address: string) => tries.delete(address.toLowerCase()) }
}
