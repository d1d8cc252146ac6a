import { withoutLocale } from '@/foundation/i18n/localePath'

const PLACEHOLDER_ORIGIN = 'https://zorvan.invalid'
const AUTH_SEGMENT = /(^|\/)auth(\/|$)/

const pageOrigin = () => (typeof window === 'undefined' ? PLACEHOLDER_ORIGIN : window.location.origin)

export const isAuthPath = (path: string) => AUTH_SEGMENT.test(path)

/** Returns the path if it is on this site and not an auth page, else the fallback. */
export function safeReturnPath(value: unknown, fallback: string, origin = pageOrigin()) {
  const wanted = Array.isArray(value) ? value[0] : value
  if (typeof wanted !== 'string' || !wanted.startsWith('/') || wanted.startsWith('//')) return fallback
  let url: URL
  try {
    url = new URL(wanted, origin)
  } catch {
    return fallback
  }
  // "/.//other.example" resolves to "//other.example", which browsers read as another host.
  if (url.origin !== origin || url.pathname.startsWith('//') || isAuthPath(url.pathname)) return fallback
  return withoutLocale(url.pathname) + url.search + url.hash
}

export const absoluteUrl = (path: string) =>
  typeof window === 'undefined' ? path : new URL(path, window.location.origin).href
