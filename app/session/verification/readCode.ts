const DIGITS = /[0-9٠-٩۰-۹０-９]/g

/** Normalises Persian, Arabic and full-width digits. Each digit block starts at a multiple of 16. */
export const readCode = (text: string) =>
  (text.match(DIGITS) ?? []).map((digit) => digit.charCodeAt(0) % 16).join('')
