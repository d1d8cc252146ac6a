const SCHEME = /^[a-z][a-z\d+.-]*:/i
const SAFE_SCHEMES = ['http:', 'https:', 'mailto:']

/** The address a link may lead to, ready for `href`, or null. An address without a scheme passes. */
export function linkTarget(address: string): string | null {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: browsers skip them, so they could hide a scheme
  const target = address.replace(/[\u0000- \u007f]/g, '')
  if (!target) return null
  try {
    if (SCHEME.test(target) && !SAFE_SCHEMES.includes(new URL(target).protocol)) return null
    return encodeURI(target).replaceAll('%25', '%')
  } catch {
    return null
  }
}

export const isWebAddress = (address: string) => /^https?:/i.test(address)
