import type { MessageContext, MessageFunction } from 'vue-i18n'
import { resolveNumberLocale } from './locales'

/** `<i18n-t>` passes its own functions, since its values may be elements. */
interface Context extends MessageContext<string> {
  normalize: (pieces: unknown[]) => string
  interpolate: (value: unknown) => unknown
}
type Text = MessageFunction<string>

const LATIN = /[a-z]/i
const ARABIC = /[\u0600-\u06ff]/
/**
 * Values that would be reordered in a sentence of the other direction: punctuation at an end, or groups of
 * digits.
 */
const LOOSE = /^[^\p{L}\p{N}].*\p{L}|\p{L}.*[^\p{L}\p{N}]$|\d[ -]\d{2}/u

/** They would turn around all that follows. */
const OVERRIDES = /[\u202a-\u202e]/g

const compiled = new Map<string, Text>()

/**
 * Supports `{names}` and plural forms separated by ` | `. Numbers get the digits of the language. Vue I18n's
 * own compiler would add 8 KB.
 */
export function compileText(text: unknown, { locale }: { locale: string }): Text {
  const source = String(text)
  const key = `${locale} ${source}`
  const message = compiled.get(key) ?? createMessage(source, resolveNumberLocale(locale))
  compiled.set(key, message)
  return message
}

function createMessage(source: string, numberLocale: string): Text {
  // Odd entries are placeholder names.
  const forms = source.split(' | ').map((form) => form.split(/\{(\w+)\}/))
  const written = (value: unknown) =>
    typeof value === 'number' ? value.toLocaleString(numberLocale) : inOrder(value, source)
  return (context: MessageContext<string>) => {
    const { normalize, interpolate, named, plural } = context as Context
    const texts = forms.map((form) =>
      normalize(form.map((piece, index) => (index % 2 ? interpolate(written(named(piece))) : piece))),
    )
    return texts.length > 1 ? plural(texts) : texts[0]!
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
