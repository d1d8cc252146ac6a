import { localeOf, toLocaleCode } from './locales'
import type { Services } from './route'

/** A link into the app for a mail. It always names a language: its reader may never have chosen one. */
export function mailLink(
  { appOrigins }: Pick<Services, 'appOrigins'>,
  request: Request,
  path: string,
  readerLocale?: string,
) {
  const origin = appOrigins.find((known) => known === request.headers.get('origin')) ?? appOrigins[0]
  const locale = toLocaleCode(readerLocale) ?? localeOf(request)
  return `${origin}/${locale}${path}`
}
