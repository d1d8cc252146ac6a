/** Reads a CSS duration in milliseconds. Minified styles write `320ms` as `.32s`. */
export function cssDurationMs(variable: string) {
  const text = getComputedStyle(document.documentElement).getPropertyValue(variable)
  const value = Number.parseFloat(text) || 0
  return text.trim().endsWith('ms') ? value : value * 1000
}
