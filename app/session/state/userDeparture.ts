import { deviceStorage } from '@/foundation/preferences/storage'

const SIGNED_OUT_KEY = 'ombrix:signed-out-uid'

type UserListener = (uid: string) => unknown

const departureListeners = new Set<UserListener>()
const ownerListeners = new Set<UserListener>()

/** Rooms that keep something of the signed-in person outside the query cache forget it here. */
export function onUserDeparture(listener: UserListener) {
  departureListeners.add(listener)
}

export function announceUserDeparture(uid: string) {
  for (const listener of departureListeners) void listener(uid)
}

/** Runs at sign-out (empty id) or when somebody signs in. Delete what others wrote. */
export function onOwnerChange(listener: UserListener) {
  ownerListeners.add(listener)
}

export function announceOwner(uid: string) {
  for (const listener of ownerListeners) void listener(uid)
}

/** For other tabs too, which notice only that the session has ended: whoever signs out wants nothing kept. */
export const rememberSignOut = (uid: string | null) => deviceStorage.write(SIGNED_OUT_KEY, uid)
export const hasSignedOut = (uid: string) => deviceStorage.read(SIGNED_OUT_KEY) === uid
