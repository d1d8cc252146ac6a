import type { ServiceUser } from '../route'

/** The person behind an access token, or null. */
export async function identifyToken(token: unknown): Promise<ServiceUser | null> {
  if (typeof token !== 'string' || !token) return null
  return null
}
