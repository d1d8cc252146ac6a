import type { ServiceEvents } from '@api/events'
import { type Ref, watch } from 'vue'
import { callSafely } from './callSafely'
import { validateEvent } from './eventValidators'

/** The part of the socket that binders use. */
export interface EventSource {
  on: (event: string, listener: (payload: unknown) => void) => unknown
  off: (event: string, listener: (payload: unknown) => void) => unknown
  emit: (event: string, payload: unknown) => unknown
}

export interface IdentityGateOptions {
  source: EventSource
  /** Null while the session is being read, empty when nobody is signed in. */
  settledUid: Readonly<Ref<string | null>>
  /** The user to assume while the session is loading. Default: the last settled one. */
  fallbackUid?: () => string | null
  /** Whether the stores belong to this user. */
  owns?: (uid: string) => boolean
  onHandshake?: () => void
  /** Runs before the gate closes. */
  onDisconnect?: () => void
}

/** Lets async code check whether its user and connection are still current. */
interface CurrencyToken {
  isCurrent: () => boolean
}

type EventHandler<Name extends keyof ServiceEvents> = (payload: ServiceEvents[Name], uid: string) => void

export type EventHandlers<Names extends keyof ServiceEvents = keyof ServiceEvents> = {
  [Name in Names]: EventHandler<Name>
}

/**
 * Passes events on only for the user of the last `handshake`, so that no data reaches another user's
 * cache.
 */
export function createIdentityGate(options: IdentityGateOptions) {
  const { source, settledUid, owns = () => true, onHandshake, onDisconnect } = options
  const fallbackUid = options.fallbackUid ?? (() => lastSettledUid)
  let lastSettledUid = (settledUid.value ?? options.fallbackUid?.()) || null
  let handshakeUid: string | null = null
  let generation = 0
  let disposed = false
  const detachers: (() => void)[] = []

  function currentUid(): string | null {
    const uid = settledUid.value === null ? fallbackUid() : settledUid.value
    return uid && owns(uid) ? uid : null
  }

  function liveUid(): string | null {
    const uid = disposed ? null : currentUid()
    return uid === handshakeUid ? uid : null
  }

  function close() {
    handshakeUid = null
    generation++
  }

  function listen(event: string, listener: (payload: unknown) => void) {
    source.on(event, listener)
    detachers.push(() => source.off(event, listener))
  }

  listen('handshake', () => {
    handshakeUid = currentUid()
    generation++
    onHandshake?.()
  })
  listen('disconnect', () => {
    onDisconnect?.()
    close()
  })
  detachers.push(
    watch(
      settledUid,
      (uid) => {
        if (uid === null || (uid || null) === lastSettledUid) return
        lastSettledUid = uid || null
        close()
      },
      { flush: 'sync' },
    ),
  )

  return {
    liveUid,
    on<Name extends keyof ServiceEvents>(name: Name, handler: EventHandler<Name>) {
      listen(name, (raw) => {
        const uid = liveUid()
        const payload = uid && validateEvent(name, raw)
        if (payload) callSafely(() => handler(payload, uid))
      })
    },
    token(): CurrencyToken {
      const born = generation
      const uid = liveUid()
      return { isCurrent: () => uid !== null && born === generation && liveUid() === uid }
    },
    dispose() {
      if (disposed) return
      disposed = true
      handshakeUid = null
      for (const detach of detachers) detach()
    },
  }
}
