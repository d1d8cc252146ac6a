import { readSavedLocale, readTabLocale, saveLocale, toLocaleCode } from '@/foundation/i18n/savedLocale'

let expected: { code: string | null; kept: string | null } | undefined

/** Called when a new user signs in, whose language may differ from the device's. */
export function rememberUserLanguage(locale: string | null | undefined) {
  expected = { code: toLocaleCode(locale), kept: readSavedLocale() }
}

/** Awaited before the first page renders, so that its language and direction don't change afterwards. */
export async function applyUserLanguage() {
  const { code, kept } = expected ?? {}
  expected = undefined
  // Skipped if the user has chosen a language since.
  if (code && kept === readSavedLocale() && !readTabLocale()) await saveLocale(code)
}
