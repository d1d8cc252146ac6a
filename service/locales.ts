export const LOCALES = ['fa', 'en', 'ar', 'es', 'ja', 'vi']

/** The language in which the caller reads the app. */
export const localeOf = ({ headers }: Request) =>
  LOCALES.find((locale) => locale === headers.get('locale')) ?? LOCALES[0]!
