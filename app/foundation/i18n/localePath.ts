import { LOCALES } from './locales'

/** `/fa/chat` is the route `/chat`. Never begins with two slashes, which would name another host. */
export function withoutLocale(path: string): string {
  const [first, ...rest] = path.split('/').filter(Boolean)
  return LOCALES.some(({ code }) => code === first) ? `/${rest.join('/')}` : path
}
