const DIGITS = /[0-9٠-٩۰-۹０-９]/g

/** The digits of a typed code, also from a Persian, Arabic or Japanese keyboard: each row starts at a multiple of 16. */
export const readCode = (text: string) =>
  (text.match(DIGITS) ?? []).map((digit) => digit.charCodeAt(0) % 16).join('')
