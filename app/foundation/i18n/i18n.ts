import loadTexts from 'virtual:texts'
import { computed, type FunctionalComponent, reactive, ref } from 'vue'
import { areLateTextsMissing, switchLateTexts, type Texts } from '../loading/lateTexts'
import { loadWithRetry } from '../loading/loadWithRetry'
import { compileText } from './compileText'
import { DEFAULT_LOCALE, LOCALES, type Locale, type LocaleCode } from './locales'

/** `setLocale` changes it, once the texts are there. */
export const localeCode = ref<LocaleCode>(DEFAULT_LOCALE)

const textsByLocale = reactive<Partial<Record<LocaleCode, Texts>>>({})

/** Only re-renders components that use a new or changed key. */
export function addTexts(code: LocaleCode, texts: Texts) {
  textsByLocale[code] ??= {}
  Object.assign(textsByLocale[code], texts)
}

type Values = Record<string, unknown>

/** Translates a key. Reactive. `count` selects the plural form and is `{n}` or `{count}` in the text. */
export function translate(key: string, count: number): string
export function translate(key: string, values?: Values, count?: number): string
export function translate(key: string, given?: Values | number, count?: number) {
  const values: Values =
    typeof given === 'number' ? { n: given, count: given } : { n: count, count, ...given }
  return piecesOf(key, (name) => values[name]).join('')
}

/** A translated sentence in which slots take the places of the `{names}`. */
export const SlottedText: FunctionalComponent<{ textKey: string }> = ({ textKey }, { slots }) =>
  piecesOf(textKey, (name) => slots[name]?.())
SlottedText.props = ['textKey']

function piecesOf(key: string, valueFor: (name: string) => unknown) {
  const text = textsByLocale[localeCode.value]?.[key]
  if (text !== undefined) return compileText(text, localeCode.value)(valueFor)
  if (areLateTextsMissing()) return []
  console.error(`No text for the key "${key}"`)
  return [key]
}

/** Wraps a name in bidi isolation marks. */
export function isolate(name: string) {
  const { dir } = useLocale().locale.value
  // Many Persian names begin with a Latin word, which would otherwise set their direction.
  return `${dir === 'rtl' && /[\u0600-\u06ff]/.test(name) ? '\u2067' : '\u2068'}${name}\u2069`
}

export function hasText(key: string): boolean {
  return textsByLocale[localeCode.value]?.[key] !== undefined
}

export function useLocale() {
  const locale = computed(() => LOCALES.find(({ code }) => code === localeCode.value)!)
  return { code: computed(() => localeCode.value), locale, locales: LOCALES, setLocale }
}

export function isLocaleCode(code: unknown): code is LocaleCode {
  return LOCALES.some((locale) => locale.code === code)
}

/** The next language, cyclic. */
export function nextLocale(): Locale {
  const next = LOCALES.findIndex(({ code }) => code === localeCode.value) + 1
  return LOCALES[next % LOCALES.length]!
}

/** The language that was chosen last. Its texts may still be loading. */
let latestChoice: LocaleCode = DEFAULT_LOCALE

const lateTexts = { languages: () => new Set([localeCode.value, latestChoice]), add: addTexts }

export async function setLocale(code: string) {
  if (!isLocaleCode(code)) return
  latestChoice = code
  const [texts] = await Promise.all([loadWithRetry(loadTexts[code]), switchLateTexts(code, lateTexts)])
  addTexts(code, texts.default)
  // Another one was chosen while these texts loaded.
  if (latestChoice !== code) return
  localeCode.value = code
  const { language, dir } = LOCALES.find((locale) => locale.code === code)!
  Object.assign(document.documentElement, { lang: language, dir })
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof translate
  }
}
