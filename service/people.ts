import type { UserProfile } from '../api/records'
import { ServiceError } from './route'
import type { Store } from './store'
import { addWorkspace } from './workspaces'

interface PersonRow {
  uid: string
  name: string
  email: string
  image: string | null
  locale: string | null
  emailVerified: number
  createdAt: string
}

/** Accounts are managed by Better Auth. Only two fields are changed here. */
export function findProfile(store: Store, uid: string): UserProfile {
  const row = store.one<PersonRow>('SELECT * FROM "user" WHERE uid = ?', uid)!
  return {
    uid,
    name: row.name,
    email: row.email,
    image: row.image ?? '',
    locale: row.locale ?? '',
    emailVerified: Boolean(row.emailVerified),
    joinedAt: new Date(row.createdAt).toISOString(),
  }
}

export function updateProfile(
  store: Store,
  uid: string,
  { name, locale }: { name?: string; locale?: string },
) {
  const row = store.one<{ id: string }>('SELECT id FROM "user" WHERE uid = ?', uid)!
  store.update('"user"', row.id, { name, locale })
}

export const findUidByEmail = (store: Store, email: string) =>
  store.one<{ uid: string }>('SELECT uid FROM "user" WHERE lower(email) = lower(?)', email)?.uid

/** Requires a verified e-mail address, since anybody can sign up with any address. */
export function requireVerified(store: Store, uid: string) {
  if (!findProfile(store, uid).emailVerified) throw new ServiceError(403, 'EMAIL_NOT_VERIFIED')
}

export function findVerifiedProfile(store: Store, email: string) {
  const uid = findUidByEmail(store, email)
  const profile = uid ? findProfile(store, uid) : undefined
  return profile?.emailVerified ? profile : undefined
}

/** Everybody who signs up gets a workspace of their own. */
export function welcomePerson(store: Store, { uid, name }: { uid: string; name: string }) {
  addWorkspace(store, { ownerId: uid, name })
}
