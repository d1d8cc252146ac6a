import { type LocaleCode, resolveNumberLocale } from './locales'
import { pluralForm } from './pluralForm'

/** The words of a text, and what stands for its `{names}`. */
type TextPieces = (valueFor: (name: string) => unknown) => unknown[]

const LATIN = /[a-z]/i
const ARABIC = /[\u0600-\u06ff]/
/**
 * Values that would be reordered in a sentence of the other direction: punctuation at an end, or groups of
 * digits.
 */
const LOOSE = /^[^\p{L}\p{N}].*\p{L}|\p{L}.*[^\p{L}\p{N}]$|\d[ -]\d{2}/u

/** They would turn around all that follows. */
const OVERRIDES = /[\u202a-\u202e]/g

const compiled = new Map<string, TextPieces>()

/**
 * Supports `{names}` and plural forms separated by ` | `, of which `count` or `n` selects one. Numbers get the
 * digits of the language.
 */
export function compileText(source: string, locale: LocaleCode): TextPieces {
  const key = `${locale} ${source}`
  const pieces = compiled.get(key) ?? createPieces(source, locale)
  compiled.set(key, pieces)
  return pieces
}

function createPieces(source: string, locale: LocaleCode): TextPieces {
  // Odd entries are placeholder names.
  const forms = source.split(' | ').map((form) => form.split(/\{(\w+)\}/))
  const written = (value: unknown) =>
    typeof value === 'number' ? value.toLocaleString(resolveNumberLocale(locale)) : inOrder(value, source)
  const withValues = (form: string[], valueFor: (name: string) => unknown) =>
    form.map((piece, index) => (index % 2 ? written(valueFor(piece)) : piece))
  if (forms.length === 1) return (valueFor) => withValues(forms[0]!, valueFor)
  const formFor = pluralForm(locale)
  return (valueFor) => {
    const count = ['count', 'n'].map(valueFor).find((value) => typeof value === 'number') ?? 1
    return withValues(forms[formFor(count, forms.length)]!, valueFor)
  }
}

/** Isolates a value such as "Plan B (v2)!" in a sentence of the other direction. */
function inOrder(given: unknown, sentence: string) {
  if (typeof given !== 'string') return given
  const value = given.replace(OVERRIDES, '')
  if (/^[\u2066-\u2068]/.test(value) || !LOOSE.test(value)) return value
  const isForeign = ARABIC.test(sentence) ? !ARABIC.test(value) : !LATIN.test(value) && ARABIC.test(value)
  return isForeign ? `\u2068${value}\u2069` : value
}
