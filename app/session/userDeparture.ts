type DepartureListener = (uid: string) => unknown

const listeners = new Set<DepartureListener>()

/** Rooms that keep something of the signed-in person outside the query cache forget it here. */
export function onUserDeparture(listener: DepartureListener) {
  listeners.add(listener)
}

export function announceUserDeparture(uid: string) {
  for (const listener of listeners) void listener(uid)
}
