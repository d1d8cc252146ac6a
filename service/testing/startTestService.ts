import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { io, type Socket } from 'socket.io-client'
import { expect, onTestFinished } from 'vitest'
import { createOmbrixClient } from '../../api/client'
import type { ClientEvents, Listeners, ServiceEvents } from '../../api/events'
import { validateEvent } from '../../app/server-state/realtime/eventValidators'
import { identifyToken } from '../auth/identify'
import { welcomePerson } from '../people'
import { type ServiceOptions, startService } from '../start'
import type { Mishap } from './control'

export const APP_ORIGIN = 'http://127.0.0.1:5120'

type Options = Partial<Pick<ServiceOptions, 'folder' | 'pace' | 'testing'>>

/** Starts a service with its own data. The names of three users are valid access tokens. */
export async function startTestService({ folder = temporaryFolder(), ...options }: Options = {}) {
  const service = await startService({
    port: 0,
    folder,
    appOrigins: [APP_ORIGIN],
    pace: 0.02,
    ...options,
    identify: async (token) => people.get(String(token)) ?? identifyToken(token),
  })
  const people = new Map(
    ['mina', 'omid', 'sara'].map((uid) => [uid, { uid, name: uid, email: `${uid}@example.org` }]),
  )
  for (const person of people.values()) {
    if (service.store.one('SELECT uid FROM "user" WHERE uid = ?', person.uid)) continue
    const now = new Date().toISOString()
    service.store.insert('"user"', {
      id: person.uid,
      ...person,
      emailVerified: 1,
      createdAt: now,
      updatedAt: now,
    })
    welcomePerson(service.store, person)
  }
  let closed = false
  const close = async () => {
    if (!closed) await service.close()
    closed = true
  }
  onTestFinished(close)

  return {
    ...service,
    folder,
    close,
    as: (uid: string) =>
      createOmbrixClient({
        baseUrl: service.origin,
        withCredentials: true,
        getHeaders: () => ({ locale: 'fa' }),
        getAccessToken: async () => uid,
        onUnauthorized: async (error) => {
          throw error
        },
      }),
    listen: (uid: string) => listen(service.origin, uid),
    /** Simulates a fault. Needs `testing`. */
    playMishap: (mishap: Mishap) =>
      fetch(`${service.origin}/testing/mishaps`, { method: 'POST', body: JSON.stringify(mishap) }),
  }
}

function temporaryFolder() {
  const folder = mkdtempSync(join(tmpdir(), 'zorvan-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

/** One window of a person: remembers all events, and waits for the next of a kind. */
async function listen(origin: string, token: string) {
  const socket: Socket<Listeners<ServiceEvents>, Listeners<ClientEvents>> = io(origin, {
    transports: ['websocket'],
    auth: { Authorization: `Bearer ${token}` },
    forceNew: true,
  })
  onTestFinished(() => void socket.disconnect())
  const events: { name: string; payload: never }[] = []
  socket.onAny((name, payload) => events.push({ name, payload: payload as never }))
  // Fails the test if the client's validators reject an event.
  onTestFinished(() => {
    const refused = events.filter(({ name, payload }) => !validateEvent(name as keyof ServiceEvents, payload))
    expect(refused).toEqual([])
  })

  let seen = 0
  const until = async <Name extends keyof ServiceEvents>(
    name: Name,
    matches: (payload: ServiceEvents[Name]) => boolean = () => true,
  ): Promise<ServiceEvents[Name]> => {
    const deadline = Date.now() + 12_000
    while (Date.now() < deadline) {
      const found = events.slice(seen).find((event) => event.name === name && matches(event.payload))
      if (found) return found.payload
      await new Promise((resolve) => setTimeout(resolve, 10))
    }
    throw new Error(`${name} did not come; got ${events.map((event) => event.name)}`)
  }
  await until('handshake')
  const forget = () => {
    seen = events.length
  }
  return { socket, events, until, forget }
}
