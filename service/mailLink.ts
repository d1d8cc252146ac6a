import type { Services } from './route'

const LOCALES = ['fa', 'en', 'ar', 'es', 'ja', 'vi']

/** A link into the app for a mail. It always names a language: its reader may never have chosen one. */
export function mailLink(
  { appOrigins }: Pick<Services, 'appOrigins'>,
  { headers }: Request,
  path: string,
  readerLocale?: string,
) {
  const origin = appOrigins.find((known) => known === headers.get('origin')) ?? appOrigins[0]
  const locale = [readerLocale, headers.get('locale')].find((code) => code && LOCALES.includes(code))
  return `${origin}/${locale ?? LOCALES[0]}${path}`
}
