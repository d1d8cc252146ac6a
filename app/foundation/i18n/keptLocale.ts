import { readCookie, writeCookie } from '../preferences/cookies'
import { tabStorage } from '../preferences/storage'
import { DEFAULT_LOCALE, isLocaleCode, setLocale } from './i18n'

const COOKIE = 'ombrix-locale'
const VISIT_KEY = 'ombrix:visit-locale'

/** The offered language that a tag or code stands for: `fa-IR` gives `fa`. */
export function toLocaleCode(value: string | null | undefined) {
  const code = value?.slice(0, 2).toLowerCase()
  return isLocaleCode(code) ? code : null
}

/** The language that the person keeps; for a signed-in person, that of their profile. */
export const readKeptLocale = () => toLocaleCode(readCookie(COOKIE))
export const writeKeptLocale = (code: string | null) => writeCookie(COOKIE, code)

/** A language that was named in the address wins until the tab closes or the person chooses another. */
export const readVisitLocale = () => toLocaleCode(tabStorage.read(VISIT_KEY))

/** Switches the language for good; `setLocale` alone switches it until the next start. */
export function keepLocale(code: string) {
  tabStorage.write(VISIT_KEY, null)
  writeKeptLocale(code)
  return setLocale(code)
}

/** The script in `index.html` has chosen it: address, visit, cookies, the browser's languages, Persian. */
export function initialLocale(pathname: string): string {
  const inAddress = pathname.split('/')[1]
  if (isLocaleCode(inAddress)) tabStorage.write(VISIT_KEY, inAddress)
  return toLocaleCode(document.documentElement.lang) ?? DEFAULT_LOCALE
}
