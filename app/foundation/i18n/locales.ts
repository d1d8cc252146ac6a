export interface Locale {
  code: string
  name: string
  dir: 'ltr' | 'rtl'
  language: string
}

export const LOCALES: Locale[] = [
  { code: 'fa', name: 'فارسی', dir: 'rtl', language: 'fa-IR' },
  { code: 'en', name: 'English', dir: 'ltr', language: 'en-US' },
  { code: 'ar', name: 'العربية', dir: 'rtl', language: 'ar-SA' },
  { code: 'es', name: 'Español', dir: 'ltr', language: 'es-ES' },
  { code: 'ja', name: '日本語', dir: 'ltr', language: 'ja-JP' },
  { code: 'vi', name: 'Tiếng Việt', dir: 'ltr', language: 'vi-VN' },
]

/** Arabic uses Latin digits, Persian its own. */
export function resolveNumberLocale(locale: string | null | undefined): string {
  if (!locale) return 'en-US'
  return locale.startsWith('ar') ? 'ar-AE-u-ca-gregory-nu-latn' : locale
}
