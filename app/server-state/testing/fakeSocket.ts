type Listener = (payload?: unknown) => void

/** A fake Socket.IO client. `receive` simulates a server event. */
export function createFakeSocket() {
  const listeners = new Map<string, Listener[]>()
  const managerListeners = new Map<string, Listener>()
  const socket = {
    connected: false,
    active: true,
    sent: [] as [string, unknown][],
    on: (event: string, listener: Listener) =>
      void listeners.set(event, [...(listeners.get(event) ?? []), listener]),
    off: (event: string, listener: Listener) =>
      void listeners.set(event, listeners.get(event)?.filter((known) => known !== listener) ?? []),
    emit: (event: string, payload: unknown) => void socket.sent.push([event, payload]),
    io: { on: (event: string, listener: Listener) => void managerListeners.set(event, listener) },
    connect() {
      socket.opened++
    },
    disconnect() {
      if (socket.connected) socket.receive('disconnect')
    },
    opened: 0,
    receive(event: string, payload?: unknown) {
      if (event === 'connect') socket.connected = true
      if (event === 'disconnect') socket.connected = false
      for (const listener of listeners.get(event) ?? []) listener(payload)
    },
    countListeners: () => [...listeners.values()].flat().length,
  }
  return socket
}
