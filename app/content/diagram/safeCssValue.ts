const HARMLESS_FUNCTION =
  /^(rgba?|hsla?|hwb|(ok)?l(ab|ch)|color-mix|var|calc|min|max|clamp|(translate|scale|skew)[xy]?|rotate|matrix|cubic-bezier|steps|drop-shadow|blur|brightness|(linear|radial)-gradient|)$/i
const OWN_REFERENCE = /url\((["']?)#[\w.:-]+\1\)/g

/** Whether a CSS value can name no address but `#…`: it has no escapes, and only functions that fetch nothing. */
export function isSafeCssValue(value: string): boolean {
  if (/[\\<]/.test(value)) return false
  const calls = value.replace(OWN_REFERENCE, ' ').matchAll(/(?<![\w-])([\w-]*)\(/g)
  return Array.from(calls).every(([, name]) => HARMLESS_FUNCTION.test(name!))
}
