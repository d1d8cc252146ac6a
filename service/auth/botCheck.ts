/*
 * Issues short-lived tokens and makes guarded sign-in requests spend one each. The tokens live in
 * memory, so a restart voids them.
 */
import type { BetterAuthPlugin } from 'better-auth'

const VALUE_LIFETIME_MS = 120_000
const GUARDED_PATHS = ['/sign-up/email', '/sign-in/email', '/request-password-reset']

export type BotCheck = ReturnType<typeof createBotCheck>

/** Issues one-time captcha tokens. */
export function createBotCheck(now: () => number = Date.now) {
  const open = new Map<string, number>()
  return {
    issue() {
      // Clears out tokens that were never redeemed, which would otherwise pile up.
      for (const [value, expiresAt] of open) if (expiresAt <= now()) open.delete(value)
      const value = crypto.randomUUID()
      open.set(value, now() + VALUE_LIFETIME_MS)
      return value
    },
    redeem(value: string | null) {
      const expiresAt = value ? open.get(value) : undefined
      if (!value || expiresAt === undefined) return false
      // Deleted before the age is checked, so a token gets one try, late or not.
      open.delete(value)
      return expiresAt > now()
    },
  }
}

export function botCheckGuard(botCheck: BotCheck): BetterAuthPlugin {
  return {
    id: 'bot-check',
    async onRequest(request, context) {
      const path = new URL(request.url).pathname.slice((context.options.basePath ?? '').length)
      // The path is tested first, so unguarded requests spend no token. With the base path
      // `/auth`, `/auth/sign-in/email` is compared as `/sign-in/email`.
      if (!GUARDED_PATHS.includes(path) || botCheck.redeem(request.headers.get('x-captcha-response'))) return
      const body = { code: 'BOT_CHECK_FAILED', message: 'The bot check was missing, used or too old.' }
      return { response: Response.json(body, { status: 400 }) }
    },
  }
}
