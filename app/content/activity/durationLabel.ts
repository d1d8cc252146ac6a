type Translate = (key: string, values: Record<string, unknown>, count?: number) => string

/** "8 seconds", "2 minutes" or both, short; null when nothing was measured. */
export function formatDurationLabel(
  milliseconds: number | null | undefined,
  translate: Translate,
  formatNumber: (value: number) => string = String,
): string | null {
  if (!milliseconds || !Number.isFinite(milliseconds) || milliseconds < 0) return null
  const total = Math.max(1, Math.round(milliseconds / 1000))
  const minutes = Math.floor(total / 60)
  const seconds = total % 60
  if (!minutes) return translate('seconds-short', { n: formatNumber(total) }, total)
  if (!seconds) return translate('minutes-short', { n: formatNumber(minutes) }, minutes)
  return translate('minutes-seconds-short', { m: formatNumber(minutes), s: formatNumber(seconds) })
}
