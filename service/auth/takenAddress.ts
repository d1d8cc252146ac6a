import type { BetterAuthPlugin } from 'better-auth'
import { APIError, createAuthMiddleware } from 'better-auth/api'
import type { Outbox } from './outbox'

/** A sign-up with a taken address is refused without saying why; only the address's owner is told. */
export function takenAddress(outbox: Outbox): BetterAuthPlugin {
  return {
    id: 'taken-address',
    hooks: {
      after: [
        {
          matcher: ({ path }) => path === '/sign-up/email',
          handler: createAuthMiddleware(async ({ body, context: { returned } }) => {
            if (!(returned instanceof APIError) || !returned.body?.code?.startsWith('USER_ALREADY_EXISTS'))
              return
            outbox.send({ to: String(body.email), kind: 'notice' })
            throw new APIError('UNPROCESSABLE_ENTITY', {
              code: 'SIGN_UP_REFUSED',
              message: 'No account could be created with these details.',
            })
          }),
        },
      ],
    },
  }
}
