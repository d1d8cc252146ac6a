/** URLs without a scheme would be relative to this app. */
const OUTSIDE_ADDRESS = /^(https?:\/\/|mailto:)/i

/** The address a link may lead to, ready for `href`, or null. */
export function linkTarget(address: string): string | null {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: browsers skip them, so they could hide a scheme
  const target = address.replace(/[\u0000-\u001f\u007f]/g, '').trim()
  if (!OUTSIDE_ADDRESS.test(target) || !URL.canParse(target)) return null
  try {
    // The brackets around an IPv6 host stay.
    return encodeURI(target)
      .replaceAll('%25', '%')
      .replace(/^(https?:\/\/)%5B([\da-f:.]+)%5D/i, '$1[$2]')
  } catch {
    return null
  }
}

export const isWebAddress = (address: string) => /^https?:/i.test(address)
