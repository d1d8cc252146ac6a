import { deviceStorage } from '@/foundation/preferences/storage'

const PENDING_HANDOFF_KEY = 'ombrix:auth-handoff'
const PENDING_HANDOFF_TTL_MS = 300_000

export interface PendingHandoff {
  state: string
  codeVerifier: string
  returnTo: string
  expiresAt: number
}

/** Kept here if the storage is full. */
let unstored: string | null = null

export function readPendingHandoff(): PendingHandoff | undefined {
  try {
    const pending: PendingHandoff = JSON.parse(unstored ?? deviceStorage.read(PENDING_HANDOFF_KEY) ?? '{}')
    if (pending.state && pending.codeVerifier && pending.expiresAt > Date.now()) return pending
  } catch {
    // Unreadable counts as expired.
  }
  clearPendingHandoff()
  return undefined
}

export function writePendingHandoff(pending: Omit<PendingHandoff, 'expiresAt'>) {
  const text = JSON.stringify({ ...pending, expiresAt: Date.now() + PENDING_HANDOFF_TTL_MS })
  unstored = deviceStorage.write(PENDING_HANDOFF_KEY, text) ? null : text
}

export function clearPendingHandoff() {
  unstored = null
  deviceStorage.write(PENDING_HANDOFF_KEY, null)
}
