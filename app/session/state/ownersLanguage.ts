import { keepLocale, readKeptLocale, readVisitLocale, toLocaleCode } from '@/foundation/i18n/keptLocale'

let expected: { code: string | null; kept: string | null } | undefined

/** Called when a new user signs in, whose language may differ from the device's. */
export function expectLanguage(locale: string | null | undefined) {
  expected = { code: toLocaleCode(locale), kept: readKeptLocale() }
}

/** Awaited before the first page renders, so that its language and direction don't change afterwards. */
export async function speakExpectedLanguage() {
  const { code, kept } = expected ?? {}
  expected = undefined
  // Skipped if the user has chosen a language since.
  if (code && kept === readKeptLocale() && !readVisitLocale()) await keepLocale(code)
}
