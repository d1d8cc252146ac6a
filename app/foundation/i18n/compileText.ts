import type { MessageContext, MessageFunction } from 'vue-i18n'

/** `<i18n-t>` brings its own two functions, since elements may stand in a text. */
interface Context extends MessageContext<string> {
  normalize: (pieces: unknown[]) => string
  interpolate: (value: unknown) => unknown
}
type Text = MessageFunction<string>

const LATIN = /[a-z]/i
const ARABIC = /[\u0600-\u06ff]/
/** Signs at an end, which a sentence of the other direction would take to itself, or groups of digits. */
const LOOSE = /^[^\p{L}\p{N}].*\p{L}|\p{L}.*[^\p{L}\p{N}]$|\d[ -]\d{2}/u

const compiled = new Map<string, Text>()

/** Texts have `{names}` and forms parted by ` | `, no more: the library's own compiler would weigh 8 KB. */
export function compileText(text: unknown): Text {
  const source = String(text)
  const message = compiled.get(source) ?? createMessage(source)
  compiled.set(source, message)
  return message
}

function createMessage(source: string): Text {
  // Names stand at the odd places.
  const forms = source.split(' | ').map((form) => form.split(/\{(\w+)\}/))
  return (context: MessageContext<string>) => {
    const { normalize, interpolate, named, plural } = context as Context
    const texts = forms.map((form) =>
      normalize(form.map((piece, index) => (index % 2 ? interpolate(inOrder(named(piece), source)) : piece))),
    )
    return texts.length > 1 ? plural(texts) : texts[0]!
  }
}

/** Isolates a name such as "Plan B (v2)!" from a sentence that runs the other way. */
function inOrder(value: unknown, sentence: string) {
  if (typeof value !== 'string' || /^[\u2066-\u2068]/.test(value) || !LOOSE.test(value)) return value
  const isForeign = ARABIC.test(sentence) ? !ARABIC.test(value) : !LATIN.test(value) && ARABIC.test(value)
  return isForeign ? `\u2068${value}\u2069` : value
}
