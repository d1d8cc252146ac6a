import { tabStorage } from '@/foundation/preferences/storage'
import { onOwnerChange } from '@/session/state/userDeparture'

const PROVISIONAL_PREFIX = 'local-conversation:'
/** Deleted by `startOutbox`, since this module may load later than the next person signs in. */
const ADOPTED_KEY = 'ombrix:unsent:adopted-conversations'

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

/** Outlives a reload, since the address or an earlier page may still have the provisional id. */
const adopted = new Map<string, string>(JSON.parse(tabStorage.read(ADOPTED_KEY) ?? '[]'))

export function rememberAdoption(provisionalId: string, canonicalId: string) {
  adopted.set(provisionalId, canonicalId)
  tabStorage.write(ADOPTED_KEY, JSON.stringify([...adopted]))
}

onOwnerChange(() => adopted.clear())

export function resolveAdoptedConversationId(provisionalId: string): string | null {
  return adopted.get(provisionalId) ?? null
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
