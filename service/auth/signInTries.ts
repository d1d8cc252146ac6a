import type { BetterAuthPlugin } from 'better-auth'
import { APIError, createAuthMiddleware } from 'better-auth/api'

const MAX_FAILED_TRIES = 5
const PAUSE_MS = 60_000

/** Limits sign-in attempts per e-mail address, whether it exists or not. */
export function signInTries(now: () => number = Date.now) {
  const failures = new Map<string, { count: number; until: number }>()
  const addressOf = (context: { body?: { email?: unknown } }) =>
    String(context.body?.email ?? '').toLowerCase()
  const matcher = (context: { path?: string }) => context.path === '/sign-in/email'
  const plugin: BetterAuthPlugin = {
    id: 'sign-in-tries',
    hooks: {
      before: [
        {
          matcher,
          handler: createAuthMiddleware(async (context) => {
            for (const [address, entry] of failures) if (entry.until <= now()) failures.delete(address)
            if ((failures.get(addressOf(context))?.count ?? 0) < MAX_FAILED_TRIES) return
            throw new APIError('TOO_MANY_REQUESTS', {
              code: 'TOO_MANY_ATTEMPTS',
              message: 'Too many attempts. Wait a minute and try again.',
            })
          }),
        },
      ],
      after: [
        {
          matcher,
          handler: createAuthMiddleware(async (context) => {
            const address = addressOf(context)
            if (!(context.context.returned instanceof APIError)) {
              failures.delete(address)
              return
            }
            const count = (failures.get(address)?.count ?? 0) + 1
            failures.set(address, { count, until: now() + PAUSE_MS })
          }),
        },
      ],
    },
  }
  return { plugin, forgive: (address: string) => failures.delete(address.toLowerCase()) }
}
