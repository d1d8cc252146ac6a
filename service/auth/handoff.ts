/*
 * Lets a sign-in made in the browser continue in a shell through two endpoints. The browser,
 * already signed in, sends a `state` and a challenge and receives a code; the shell then posts
 * that code with the same `state` and the verifier behind the challenge. Between the two calls the
 * grant rests as a verification value, so the endpoints share no variables. The shell ends up with
 * a session cookie of its own.
 */
import { createHash, randomBytes } from 'node:crypto'
import type { BetterAuthPlugin } from 'better-auth'
import { APIError, createAuthEndpoint, sessionMiddleware } from 'better-auth/api'
import { setSessionCookie } from 'better-auth/cookies'
import { z } from 'zod'

const CODE_LIFETIME_MS = 300_000

/** Hands a browser's sign-in over to a shell: a one-time code, redeemed with the shell's verifier. */
export function handoff() {
  return {
    id: 'handoff',
    endpoints: {
      transferUser: createAuthEndpoint(
        '/electron/transfer-user',
        {
          method: 'POST',
          use: [sessionMiddleware],
          query: z.object({
            client_id: z.literal('electron'),
            state: z.string().min(1),
            code_challenge: z.string().min(1),
            code_challenge_method: z.literal('S256').optional(),
          }),
        },
        async (context) => {
          // 32 random bytes become 43 characters that need no escaping in a URL.
          const code = randomBytes(32).toString('base64url')
          await context.context.internalAdapter.createVerificationValue({
            identifier: `handoff:${code}`,
            value: JSON.stringify({
              sessionToken: context.context.session.session.token,
              state: context.query.state,
              challenge: context.query.code_challenge,
            }),
            expiresAt: new Date(Date.now() + CODE_LIFETIME_MS),
          })
          return context.json({ electron_authorization_code: code })
        },
      ),
      exchangeHandoff: createAuthEndpoint(
        '/electron/token',
        {
          method: 'POST',
          body: z.object({ token: z.string(), state: z.string(), code_verifier: z.string() }),
        },
        async (context) => {
          const { token, state, code_verifier: verifier } = context.body
          // Consumed before anything is compared, so a wrong `state` or verifier uses up the code
          // as well.
          const stored = await context.context.internalAdapter.consumeVerificationValue(`handoff:${token}`)
          // A missing or expired value leaves `grant` undefined, and then `source` is empty too,
          // so the single test below covers these cases.
          const grant = stored && stored.expiresAt > new Date() ? JSON.parse(stored.value) : undefined
          // Must match how the shell made its challenge: SHA-256 of the verifier, in base64url
          // without padding.
          const challenge = createHash('sha256').update(verifier).digest('base64url')
          // A code is good only while the session that asked for it lives: a password reset ends both.
          const source = grant && (await context.context.internalAdapter.findSession(grant.sessionToken))
          // `source` has to be tested first, because `grant` may be undefined when it is empty.
          if (!source || grant.state !== state || grant.challenge !== challenge) {
            throw new APIError('BAD_REQUEST', {
              code: 'INVALID_AUTHORIZATION_CODE',
              message: 'The sign-in code is invalid or has expired.',
            })
          }
          const { user } = source
          // A new session for the same user, so that the browser and the shell can each end their
          // own.
          const session = await context.context.internalAdapter.createSession(user.id)
          await setSessionCookie(context, { session, user })
          return context.json({ status: true })
        },
      ),
    },
  } satisfies BetterAuthPlugin
}
