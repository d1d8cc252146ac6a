import type { UpdateLogEntry } from '../prompt/updateLog'

const twoDigits = (count: number) => String(count).padStart(2, '0')
const hoursAndMinutes = (minutes: number) => `${Math.floor(minutes / 60)}h${twoDigits(minutes % 60)}`

export function formatAgoShort(now: number, at: number): string {
  const seconds = Math.max(0, Math.floor((now - at) / 1000))
  const minutes = Math.floor(seconds / 60)
  if (minutes === 0) return `${seconds}s`
  return minutes < 60 ? `${minutes}m${twoDigits(seconds % 60)}` : hoursAndMinutes(minutes)
}

export function formatRemainingShort(ms: number): string {
  if (!Number.isFinite(ms) || ms <= 0) return '0s'
  if (ms < 10_000) return `${(ms / 1000).toFixed(1)}s`
  const minutes = Math.floor(ms / 60_000)
  if (minutes === 0) return `${Math.floor(ms / 1000)}s`
  return minutes < 60 ? `${minutes}m` : hoursAndMinutes(minutes)
}

export function formatUpdateLogText(entries: UpdateLogEntry[], now: number): string {
  const lineOf = ({ at, scope, level, label, detail }: UpdateLogEntry) => {
    const columns = `${formatAgoShort(now, at).padStart(6)}  ${scope.padEnd(7)} ${level.padEnd(4)}`
    return detail ? `${columns} ${label} — ${detail}` : `${columns} ${label}`
  }
  return entries.map(lineOf).join('\n')
}
