import { readCookie, writeCookie } from '../preferences/cookies'
import { tabStorage } from '../preferences/storage'
import { isLocaleCode, setLocale } from './i18n'
import { DEFAULT_LOCALE } from './locales'

const COOKIE = 'ombrix-locale'
const VISIT_KEY = 'ombrix:visit-locale'

/** The supported locale for a language tag: `fa` for `fa-IR`. */
export function toLocaleCode(value: string | null | undefined) {
  const code = value?.slice(0, 2).toLowerCase()
  return isLocaleCode(code) ? code : null
}

/** The saved language. For signed-in users it follows their profile. */
export const readSavedLocale = () => toLocaleCode(readCookie(COOKIE))
export const writeSavedLocale = (code: string | null) => writeCookie(COOKIE, code)

/** A language in the URL takes precedence until the tab closes or the user chooses another one. */
export const readTabLocale = () => toLocaleCode(tabStorage.read(VISIT_KEY))

/** Saves the language. `setLocale` alone lasts until the next start. */
export function saveLocale(code: string) {
  tabStorage.write(VISIT_KEY, null)
  writeSavedLocale(code)
  return setLocale(code)
}

/**
 * Chosen by the script in `index.html`: URL, tab, cookie, browser languages, Persian. Page translations may have
 * changed `lang` since.
 */
export function initialLocale(pathname: string): string {
  const code = document.documentElement.dataset.locale ?? DEFAULT_LOCALE
  if (code === pathname.split('/')[1]) tabStorage.write(VISIT_KEY, code)
  return code
}
