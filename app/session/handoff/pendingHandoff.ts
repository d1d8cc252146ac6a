const PENDING_HANDOFF_KEY = 'ombrix:auth-handoff'
const PENDING_HANDOFF_TTL_MS = 300_000

export interface PendingHandoff {
  state: string
  codeVerifier: string
  returnTo: string
  expiresAt: number
}

export function readPendingHandoff(): PendingHandoff | undefined {
  try {
    const stored = localStorage.getItem(PENDING_HANDOFF_KEY)
    if (!stored) return undefined
    const pending: PendingHandoff = JSON.parse(stored)
    if (pending.state && pending.codeVerifier && pending.expiresAt > Date.now()) return pending
  } catch {
    // Unreadable counts as expired.
  }
  clearPendingHandoff()
  return undefined
}

export function writePendingHandoff(pending: Omit<PendingHandoff, 'expiresAt'>) {
  const expiresAt = Date.now() + PENDING_HANDOFF_TTL_MS
  localStorage.setItem(PENDING_HANDOFF_KEY, JSON.stringify({ ...pending, expiresAt }))
}

export function clearPendingHandoff() {
  try {
    localStorage.removeItem(PENDING_HANDOFF_KEY)
  } catch {
    // Nothing was stored then.
  }
}
