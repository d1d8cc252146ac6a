import type { PacingProfile } from './markdownProfile'

/** The number of characters to reveal after `elapsedMs`. Callers carry over fractions. */
export function charactersDue(waiting: number, elapsedMs: number, profile: PacingProfile): number {
  const latency = waiting > profile.catchUpThreshold ? profile.catchUpLatencyMs : profile.targetLatencyMs
  const wanted = (waiting / latency) * 1000
  const rate = Math.min(Math.max(wanted, profile.minCharsPerSecond), profile.maxCharsPerSecond)
  return Math.min((rate * elapsedMs) / 1000, profile.maxCharsPerCommit, waiting)
}

/** Avoids cutting inside a surrogate pair. */
export function wholeCharacters(text: string, length: number): number {
  const last = text.charCodeAt(length - 1)
  return last >= 0xd800 && last < 0xdc00 ? length + 1 : length
}
