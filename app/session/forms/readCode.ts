/** Converts Persian, Arabic and full-width digits. Each digit block starts at a multiple of 16. */
export const toLatinDigits = (text: string) =>
  text.replace(/[٠-٩۰-۹０-９]/g, (digit) => String(digit.charCodeAt(0) % 16))

export const readCode = (text: string) => toLatinDigits(text).replace(/\D/g, '')
