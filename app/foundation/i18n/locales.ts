export interface Locale {
  /** Two letters, with which addresses begin. */
  code: string
  name: string
  dir: 'ltr' | 'rtl'
  language: string
}

/** The languages of the app. The first is the default. */
export const LOCALES = [
  { code: 'fa', name: 'فارسی', dir: 'rtl', language: 'fa-IR' },
  { code: 'en', name: 'English', dir: 'ltr', language: 'en-US' },
  { code: 'ar', name: 'العربية', dir: 'rtl', language: 'ar-SA' },
  { code: 'es', name: 'Español', dir: 'ltr', language: 'es-ES' },
  { code: 'ja', name: '日本語', dir: 'ltr', language: 'ja-JP' },
  { code: 'vi', name: 'Tiếng Việt', dir: 'ltr', language: 'vi-VN' },
] as const satisfies readonly Locale[]

export type LocaleCode = (typeof LOCALES)[number]['code']

export const DEFAULT_LOCALE = LOCALES[0].code

/** Arabic uses Latin digits, Persian its own. */
export function resolveNumberLocale(locale: string | null | undefined): string {
  if (!locale) return 'en-US'
  return locale.startsWith('ar') ? 'ar-AE-u-ca-gregory-nu-latn' : locale
}
