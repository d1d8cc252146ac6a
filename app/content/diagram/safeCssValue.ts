const HARMLESS_FUNCTION =
  /^(rgba?|hsla?|hwb|(ok)?l(ab|ch)|color-mix|var|calc|min|max|clamp|(translate|scale|skew)[xy]?|rotate|matrix|cubic-bezier|steps|drop-shadow|blur|brightness|(linear|radial)-gradient|)$/i
const OWN_REFERENCE = /url\((["']?)#[\w.:-]+\1\)/g

/** True if a CSS value can't load a URL: no escapes, and only safe functions. */
export function isSafeCssValue(value: string): boolean {
  if (/[\\<]/.test(value)) return false
  const calls = value.replace(OWN_REFERENCE, ' ').matchAll(/(?<![\w-])([\w-]*)\(/g)
  return Array.from(calls).every(([, name]) => HARMLESS_FUNCTION.test(name!))
}
