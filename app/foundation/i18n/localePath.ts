import { LOCALES } from './locales'

/**
 * Removes the locale prefix: `/fa/chat` → `/chat`. The result never begins with `//`, which would be
 * another host.
 */
export function withoutLocale(path: string): string {
  const [first, ...rest] = path.split('/').filter(Boolean)
  return LOCALES.some(({ code }) => code === first) ? `/${rest.join('/')}` : path
}
