/** `320ms` and `.32s` as milliseconds; anything else is no duration. */
export function cssDurationMs(text: string) {
  const value = Number.parseFloat(text)
  if (!Number.isFinite(value)) return 0
  return text.trim().endsWith('ms') ? value : value * 1000
}
