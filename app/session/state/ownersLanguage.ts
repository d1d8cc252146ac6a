import { keepLocale, readKeptLocale, readVisitLocale, toLocaleCode } from '@/foundation/i18n/keptLocale'

let expected: { code: string | null; kept: string | null } | undefined

/** Somebody is new to this device, so its language may not be theirs. */
export function expectLanguage(locale: string | null | undefined) {
  expected = { code: toLocaleCode(locale), kept: readKeptLocale() }
}

/** Their first page waits for this, or it would change sides after it has become readable. */
export async function speakExpectedLanguage() {
  const { code, kept } = expected ?? {}
  expected = undefined
  // Whoever has chosen a language since then keeps it.
  if (code && kept === readKeptLocale() && !readVisitLocale()) await keepLocale(code)
}
