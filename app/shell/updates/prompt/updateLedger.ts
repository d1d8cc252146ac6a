/** When the user was last asked about a build, and the response. */
export interface AppUpdateLedger {
  v: 1
  build: string
  /**
   * Epoch milliseconds, as is `openedAt`; an unusable stored value becomes 0.
   */
  promptedAt: number
  skips: number
  /** When they last started the update. */
  openedAt?: number
}

export interface UpdateOffer {
  build: string
  version: string | null
  priority?: number
  stalenessDays?: number
  size?: number | null
}

/**
 * The exported markers return a new ledger and leave the one passed in unchanged; storing it is
 * the caller's task.
 */
type Mark = (ledger: AppUpdateLedger | null, build: string, now: number) => AppUpdateLedger

const HOUR_MS = 3_600_000
export const DAY_MS = 24 * HOUR_MS

export const UPDATE_WARM_UP_MS = 12_000
export const UPDATE_CHECK_INTERVAL_MS = 6 * HOUR_MS
const UPDATE_FIRST_COOLDOWN_MS = 12 * HOUR_MS
/**
 * Indexed by skips: the first gives 3 days, the second 7, the third and later ones 14.
 */
const UPDATE_SKIP_COOLDOWN_DAYS = [3, 7, 14]
const UPDATE_URGENT_COOLDOWN_MS = DAY_MS
const UPDATE_OPENED_QUIET_MS = DAY_MS

export function readUpdateLedger(stored: unknown): AppUpdateLedger | null {
  if (typeof stored !== 'object' || stored === null) return null
  const record = stored as Record<string, unknown>
  const build = typeof record.build === 'string' ? record.build.trim() : ''
  // Without a build the ledger can't be matched to an offer, so the rest is worthless.
  if (!build) return null
  const openedAt = nonNegative(record.openedAt)
  return {
    v: 1,
    build,
    promptedAt: nonNegative(record.promptedAt),
    skips: nonNegative(record.skips),
    ...(openedAt > 0 && { openedAt }),
  }
}

/**
 * A ledger for another build is replaced, so skips don't carry over to a new one.
 */
const ledgerForBuild: Mark = (ledger, build, now) =>
  ledger?.build === build ? ledger : { v: 1, build, promptedAt: now, skips: 0 }

export const markUpdatePrompted: Mark = (ledger, build, now) => ({
  ...ledgerForBuild(ledger, build, now),
  promptedAt: now,
})

/**
 * The fields are listed instead of spread so that `openedAt` is dropped and its quiet day ends.
 */
export const markUpdateSkipped: Mark = (ledger, build, now) => ({
  v: 1,
  build,
  promptedAt: now,
  skips: ledgerForBuild(ledger, build, now).skips + 1,
})

export const markUpdateOpened: Mark = (ledger, build, now) => ({
  ...markUpdatePrompted(ledger, build, now),
  openedAt: now,
})

export function shouldPromptUpdate(
  now: number,
  bootAt: number,
  offer: UpdateOffer,
  ledger: AppUpdateLedger | null,
): boolean {
  if (!offer.build || now - bootAt < UPDATE_WARM_UP_MS) return false
  // Also true for a null ledger. Skips of an older build don't delay a newer one.
  if (ledger?.build !== offer.build) return true
  // A time far in the future was stored while the clock was wrong.
  const isWithin = (length: number, time: number) => Math.abs(now - time) < length
  // Tested apart from the cooldown, because a started update stays quiet for a day even where 12
  // hours would do.
  if (isWithin(UPDATE_OPENED_QUIET_MS, ledger.openedAt ?? 0)) return false
  return !isWithin(updateCooldownMs(ledger.skips, offer), ledger.promptedAt)
}

function updateCooldownMs(skips: number, offer: UpdateOffer) {
  // Two skips slice to [3, 7] and give 7; five give 14. No skips leave an empty list, so the
  // 12-hour cooldown applies.
  const days = UPDATE_SKIP_COOLDOWN_DAYS.slice(0, Math.floor(skips)).at(-1)
  const cooldown = days ? days * DAY_MS : UPDATE_FIRST_COOLDOWN_MS
  // Urgency can only shorten the wait: 14 days become 1, but 12 hours stay 12.
  return isUrgentUpdate(offer) ? Math.min(cooldown, UPDATE_URGENT_COOLDOWN_MS) : cooldown
}

const isUrgentUpdate = ({ priority, stalenessDays }: UpdateOffer) =>
  nonNegative(priority) >= 4 || nonNegative(stalenessDays) >= 30

function nonNegative(value: unknown) {
  // Objects are ruled out first, since `Number(['5'])` would be 5. Undefined becomes NaN and so 0.
  const number = typeof value === 'object' ? 0 : Number(value)
  return Number.isFinite(number) && number > 0 ? number : 0
}
