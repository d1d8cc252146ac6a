import { DEFAULT_LOCALE, LOCALES } from '../app/foundation/i18n/locales'

/** The language of a tag: `fa` for `fa-IR`. */
export const toLocaleCode = (tag?: string | null) => LOCALES.find(({ code }) => tag?.startsWith(code))?.code

/** The language in which the caller reads the app. */
export const localeOf = ({ headers }: Request) => toLocaleCode(headers.get('locale')) ?? DEFAULT_LOCALE
