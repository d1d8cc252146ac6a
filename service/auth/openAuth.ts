/*
 * Assembles sign-in from its pieces and returns the routes plus a way to create accounts directly.
 * The order matters: Better Auth is configured, its tables are migrated, and then `identifyToken`
 * is made ready.
 */
import { randomBytes } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { getMigrations } from 'better-auth/db/migration'
import { SqliteDialect, type SqliteDialectConfig } from 'kysely'
import type { ServiceUser } from '../route'
import type { Store } from '../store'
import { authRoutes } from './authRoutes'
import { createBotCheck } from './botCheck'
import { createAuth } from './createAuth'
import { startIdentifying } from './identify'
import type { Outbox } from './outbox'
import { createLocalAccounts } from './socialAccounts'

interface AuthOptions {
  store: Store
  outbox: Outbox
  serviceOrigin: string
  appOrigins: string[]
  onUserCreated?: (user: ServiceUser) => void | Promise<void>
  onSessionEnded: (sessionId: string) => void
}

/** Accounts and sessions, in tables of the service's own database (`user`, `session`, `account` …). */
export async function openAuth({ store, outbox, serviceOrigin, ...settings }: AuthOptions) {
  // The guard inside Better Auth and the routes share this one object; with two, no issued token
  // could be redeemed.
  const botCheck = createBotCheck()
  const accounts = createLocalAccounts()
  const auth = createAuth({
    dialect: new SqliteDialect({ database: store.database as unknown as SqliteDialectConfig['database'] }),
    secret: drawnSecret(store.folder),
    serviceOrigin,
    outbox,
    botCheck,
    accounts,
    ...settings,
  })
  // Comes before `startIdentifying`, which prepares a query on `user` and `session` and would fail
  // without these tables.
  await (await getMigrations(auth.options)).runMigrations()
  await startIdentifying(auth, store, serviceOrigin)
  return {
    routes: authRoutes({ auth, outbox, botCheck, accounts }),
    /** For the sample people, who have no mail to verify their address with. */
    async createAccount(person: { name: string; email: string; password: string }): Promise<ServiceUser> {
      // Called directly and not over HTTP, so the bot check does not run, though the name, address
      // and password rules still apply.
      const { user } = await auth.api.signUpEmail({ body: person })
      store.run('UPDATE "user" SET emailVerified = 1 WHERE uid = ?', user.uid)
      return { uid: user.uid, name: user.name, email: user.email }
    },
  }
}

function drawnSecret(folder: string) {
  const file = join(folder, 'auth-secret')
  // Drawn on the first start and kept, since a new secret would invalidate cookies signed with the
  // old one. The mode lets just the file's owner read it.
  if (!existsSync(file)) writeFileSync(file, randomBytes(32).toString('base64url'), { mode: 0o600 })
  return readFileSync(file, 'utf8')
}
