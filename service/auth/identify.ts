/*
 * Turns an access token into its user in two steps: the signature, issuer, audience and expiry are
 * verified, then the session named by `sid` is looked up in the database.
 */
import { createLocalJWKSet, jwtVerify } from 'jose'
import type { ServiceUser } from '../route'
import type { Store } from '../store'
import type { Auth } from './createAuth'

/**
 * Both times are compared as text, which works because ISO strings in UTC sort by time.
 */
const SESSION_OWNER = `
  select user.uid, user.name, user.email, session.id as sessionId
  from session join user on user.id = session.userId
  where session.id = ? and session.expiresAt > ?`

/**
 * Until `startIdentifying` replaces this function, each token yields null.
 */
let identify: (token: string) => Promise<ServiceUser | null> = async () => null

/** Returns the user of an access token. Null if it is invalid or expired, or its session has ended. */
export async function identifyToken(token: unknown): Promise<ServiceUser | null> {
  return typeof token === 'string' && token ? identify(token) : null
}

export async function startIdentifying(auth: Auth, { database }: Store, serviceOrigin: string) {
  const keys = createLocalJWKSet(await auth.api.getJwks())
  const sessionOwner = database.prepare(SESSION_OWNER)
  identify = async (token) => {
    try {
      const { payload } = await jwtVerify(token, keys, { issuer: serviceOrigin, audience: serviceOrigin })
      return (sessionOwner.get(payload.sid, new Date().toISOString()) as ServiceUser | undefined) ?? null
    } catch {
      return null
    }
  }
}
