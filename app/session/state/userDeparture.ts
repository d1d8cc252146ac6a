import { deviceStorage } from '@/foundation/preferences/storage'

const SIGNED_OUT_KEY = 'ombrix:signed-out-uid'
/** Then the writer's id: all that a sign-out deletes before it was sent. */
export const UNSENT_PREFIX = 'ombrix:unsent:'

type UserListener = (uid: string) => unknown

const departureListeners = new Set<UserListener>()
const ownerListeners = new Set<UserListener>()

/** Register here to drop user state that lives outside the query cache. */
export function onUserDeparture(listener: UserListener) {
  departureListeners.add(listener)
}

export function notifyUserDeparture(uid: string) {
  for (const listener of departureListeners) void listener(uid)
}

/** Runs at sign-out (empty id) or when somebody signs in. Delete what others wrote. */
export function onOwnerChange(listener: UserListener) {
  ownerListeners.add(listener)
}

export function notifyOwnerChange(uid: string) {
  for (const listener of ownerListeners) void listener(uid)
}

/** A full storage doesn't take it. */
let signedOutHere: string | null = null

/** Tells all tabs that the session ended by a sign-out, so that they delete drafts. */
export function rememberSignOut(uid: string | null) {
  signedOutHere = uid
  deviceStorage.write(SIGNED_OUT_KEY, uid)
}
export const hasSignedOut = (uid: string) =>
  uid === signedOutHere || uid === deviceStorage.read(SIGNED_OUT_KEY)
