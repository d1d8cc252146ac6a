/** Shared by all users of this browser profile. */
export interface CoachMarkTipLedger {
  /**
   * `v` is the version that was acknowledged, `at` the time in epoch milliseconds.
   */
  seen: Record<string, { v: number; at: number }>
  snoozes: Record<string, number>
}

export const TIP_LEDGER_STORAGE_KEY = 'ombrix:coach-marks'

export const createTipLedger = (): CoachMarkTipLedger => ({ seen: {}, snoozes: {} })

/**
 * A tip seen at version 1 is unseen again once version 2 is asked for. A missing record counts as
 * version 0.
 */
export const isTipSeen = (ledger: CoachMarkTipLedger, key: string, version: number) =>
  (ledger.seen[key]?.v ?? 0) >= version

export function markTipSeen(ledger: CoachMarkTipLedger, key: string, version: number, now: number) {
  // Returning the same object matters: the stored record skips its write when the value is
  // identical.
  if (!key || isTipSeen(ledger, key, version)) return ledger
  return { ...ledger, seen: { ...ledger.seen, [key]: { v: version, at: now } } }
}

export const getTipSnoozeCount = (ledger: CoachMarkTipLedger, key: string) => ledger.snoozes[key] ?? 0

export function incrementTipSnooze(ledger: CoachMarkTipLedger, key: string): CoachMarkTipLedger {
  return { ...ledger, snoozes: { ...ledger.snoozes, [key]: getTipSnoozeCount(ledger, key) + 1 } }
}

export function removeTipRecord(ledger: CoachMarkTipLedger, key: string): CoachMarkTipLedger {
  // An unknown key also returns the same object, which avoids a needless write.
  if (!(key in ledger.seen) && !(key in ledger.snoozes)) return ledger
  const { [key]: _seen, ...seen } = ledger.seen
  const { [key]: _snoozes, ...snoozes } = ledger.snoozes
  return { seen, snoozes }
}

/**
 * The leading 0 covers an empty ledger, where `Math.max()` alone would give -Infinity.
 */
export const getLastTipSeenAt = (ledger: CoachMarkTipLedger) =>
  Math.max(0, ...Object.values(ledger.seen).map(({ at }) => at))
