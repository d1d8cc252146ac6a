import { deviceStorage } from '@/foundation/preferences/storage'
import { onOwnerChange } from '@/session/state/userDeparture'

const PROVISIONAL_PREFIX = 'local-conversation:'
/** Deleted by `startOutbox`, since this module may load later than the next person signs in. */
const ADOPTED_KEY = 'ombrix:unsent:adopted-conversations'
const MAX_ADOPTED = 100

/** A client-side id, used until the server assigns one. */
export function provisionalConversationId(trackingId: string): string {
  return PROVISIONAL_PREFIX + trackingId
}

export function isProvisionalConversationId(id: unknown): id is string {
  return typeof id === 'string' && id.startsWith(PROVISIONAL_PREFIX)
}

/** Provisional ids must not be sent to the server or used in a query key. */
export function toCanonicalConversationId(id: unknown): string | null {
  return typeof id === 'string' && id.trim() !== '' && !isProvisionalConversationId(id) ? id : null
}

export function isCanonicalConversationId(id: unknown): id is string {
  return toCanonicalConversationId(id) !== null
}

/**
 * Outlives a reload, since the address or an earlier page may still have the provisional id. Shared by all
 * windows, since only one of them may have heard of the canonical id.
 */
const adopted = new Map<string, string>()

function readAdopted() {
  const stored: [string, string][] = JSON.parse(deviceStorage.read(ADOPTED_KEY) ?? '[]')
  for (const [provisionalId, canonicalId] of stored) adopted.set(provisionalId, canonicalId)
}
readAdopted()

export function rememberAdoption(provisionalId: string, canonicalId: string) {
  readAdopted()
  adopted.set(provisionalId, canonicalId)
  deviceStorage.write(ADOPTED_KEY, JSON.stringify([...adopted].slice(-MAX_ADOPTED)))
}

onOwnerChange(() => adopted.clear())

export function resolveAdoptedConversationId(id: string): string | null {
  if (isProvisionalConversationId(id) && !adopted.has(id)) readAdopted()
  return adopted.get(id) ?? null
}

export function isSameConversation(previous: string | null, next: string | null): boolean {
  if (previous === next) return true
  if (!previous || !next) return false
  return adopted.get(previous) === next || adopted.get(next) === previous
}

export function refuseProvisionalId(conversationId: string | null) {
  if (!isProvisionalConversationId(conversationId)) return
  throw new Error('A provisional conversation id cannot be sent to the message API.')
}
