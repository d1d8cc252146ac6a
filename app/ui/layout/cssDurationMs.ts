/** A duration of the theme in milliseconds: it reads `320ms`, or `.32s` once the styles are packed. */
export function cssDurationMs(variable: string) {
  const text = getComputedStyle(document.documentElement).getPropertyValue(variable)
  const value = Number.parseFloat(text) || 0
  return text.trim().endsWith('ms') ? value : value * 1000
}
