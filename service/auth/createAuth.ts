/*
 * Configures Better Auth for the service: accounts, sessions, mails, access tokens and the plugins
 * around them. A sign-up passes the bot check and `checkNewUser` before a row is written, and
 * `onUserCreated` runs afterwards. Mails go to the outbox instead of a mail server. The access
 * tokens carry the user's `uid` and the session's id, the two values by which the rest of the
 * service knows them.
 */
import { betterAuth } from 'better-auth'
import { emailOTP, jwt } from 'better-auth/plugins'
import type { Dialect } from 'kysely'
import type { ServiceUser } from '../route'
import { type BotCheck, botCheckGuard } from './botCheck'
import { handoff } from './handoff'
import { checkNewUser } from './newUser'
import type { Outbox } from './outbox'
import { signInTries } from './signInTries'
import { type LocalAccounts, localSocialProviders } from './socialAccounts'
import { takenAddress } from './takenAddress'

export interface AuthSettings {
  dialect: Dialect
  serviceOrigin: string
  appOrigins: string[]
  secret: string
  outbox: Outbox
  botCheck: BotCheck
  accounts: LocalAccounts
  onUserCreated?: (user: ServiceUser) => void | Promise<void>
  onSessionEnded: (sessionId: string) => void
}

export type Auth = ReturnType<typeof createAuth>

/**
 * The upper limit for a token; `identifyToken` also looks up the session, so a token stops working
 * earlier when its session ends.
 */
const ACCESS_TOKEN_LIFETIME = '15m'

export function createAuth(settings: AuthSettings) {
  const { outbox } = settings
  // One counter for each call of `createAuth`, shared by the plugin and the password reset hook
  // below.
  const tries = signInTries()
  return betterAuth({
    appName: 'Zorvan',
    baseURL: settings.serviceOrigin,
    basePath: '/auth',
    secret: settings.secret,
    trustedOrigins: settings.appOrigins,
    database: { dialect: settings.dialect, type: 'sqlite' },
    telemetry: { enabled: false },
    logger: { level: 'error' },
    // All local users share one IP address, so `signInTries` counts per e-mail address instead.
    rateLimit: { enabled: false },
    advanced: { cookiePrefix: 'zorvan' },
    // The stand-in provider accepts any e-mail address, so it must not sign in to existing accounts.
    account: { accountLinking: { enabled: false } },
    user: {
      additionalFields: {
        uid: {
          type: 'string',
          required: true,
          input: false,
          unique: true,
          defaultValue: () => crypto.randomUUID(),
        },
        locale: { type: 'string', required: false, input: false },
      },
    },
    databaseHooks: {
      session: { delete: { after: async (session) => settings.onSessionEnded(session.id) } },
      user: {
        create: {
          // The returned data is what gets stored, with the name trimmed and the image emptied; an
          // error thrown here prevents the account.
          before: async (user) => ({ data: checkNewUser(user) }),
          after: async (user) => {
            await settings.onUserCreated?.({ uid: String(user.uid), name: user.name, email: user.email })
          },
        },
      },
    },
    emailAndPassword: {
      enabled: true,
      minPasswordLength: 8,
      maxPasswordLength: 64,
      revokeSessionsOnPasswordReset: true,
      onPasswordReset: async ({ user }) => {
        tries.forgive(user.email)
      },
      sendResetPassword: async ({ user, url }) =>
        outbox.send({ to: user.email, kind: 'reset-link', link: url }),
    },
    plugins: [
      botCheckGuard(settings.botCheck),
      tries.plugin,
      takenAddress(outbox),
      emailOTP({
        sendVerificationOTP: async ({ email, otp, type }) => {
          // Codes requested for another purpose, such as signing in, are not delivered.
          if (type === 'email-verification') outbox.send({ to: email, kind: 'code', code: otp })
        },
      }),
      jwt({
        jwks: { jwksPath: '/.well-known/jwks.json' },
        jwt: {
          expirationTime: ACCESS_TOKEN_LIFETIME,
          // The token names the user by `uid`, not by the internal `id` that links the tables.
          getSubject: ({ user }) => String(user.uid),
          // `identifyToken` finds the session through `sid`, so renaming this claim would turn
          // away each token.
          definePayload: ({ session }) => ({ sid: session.id }),
        },
      }),
      localSocialProviders(settings.serviceOrigin, settings.accounts),
      handoff(),
    ],
  })
}
