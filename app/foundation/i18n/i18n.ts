import loadTexts from 'virtual:texts'
import { computed } from 'vue'
import { createI18n } from 'vue-i18n'
import { areLateTextsMissing, switchLateTexts, type Texts } from '../loading/lateTexts'
import { loadWithRetry } from '../loading/loadWithRetry'
import { compileText } from './compileText'
import { DEFAULT_LOCALE, LOCALES, type Locale, type LocaleCode } from './locales'
import { pluralForm } from './pluralForm'

export const i18n = createI18n({
  legacy: false,
  locale: DEFAULT_LOCALE,
  fallbackWarn: false,
  missing(_locale, key) {
    if (areLateTextsMissing()) return ''
    console.error(`No text for the key "${key}"`)
  },
  pluralRules: Object.fromEntries(LOCALES.map(({ code }) => [code, pluralForm(code)])),
  warnHtmlMessage: false,
  messageCompiler: compileText,
  // Keys are flat and may contain dots.
  messageResolver: (texts, key) => (texts as Record<string, string>)[key] ?? null,
})

/** Translates a key. Reactive. `count` selects the plural form and is `{n}` or `{count}` in the text. */
export const translate = i18n.global.t as {
  (key: string, count: number): string
  (key: string, values?: Record<string, unknown>, count?: number): string
}

/** Wraps a name in bidi isolation marks. */
export function isolate(name: string) {
  const { dir } = useLocale().locale.value
  // Many Persian names begin with a Latin word, which would otherwise set their direction.
  return `${dir === 'rtl' && /[\u0600-\u06ff]/.test(name) ? '\u2067' : '\u2068'}${name}\u2069`
}

export function hasText(key: string): boolean {
  return i18n.global.te(key)
}

export function useLocale() {
  const locale = computed(() => LOCALES.find(({ code }) => code === i18n.global.locale.value) ?? LOCALES[0])
  const code = computed(() => locale.value.code)
  return { code, locale, locales: LOCALES, setLocale }
}

export function isLocaleCode(code: unknown): code is LocaleCode {
  return LOCALES.some((locale) => locale.code === code)
}

/** The next language, cyclic. */
export function nextLocale(): Locale {
  const next = LOCALES.findIndex(({ code }) => code === i18n.global.locale.value) + 1
  return LOCALES[next % LOCALES.length]!
}

/** Its texts may load before those of the one chosen earlier. */
let latestChoice = ''

export async function setLocale(code: string) {
  if (!isLocaleCode(code)) return
  latestChoice = code
  // Merging in place only re-renders components that use a new key.
  const merge = (texts: Texts) => i18n.global.mergeLocaleMessage(code, texts)
  const [texts] = await Promise.all([loadWithRetry(loadTexts[code]), switchLateTexts(code, merge)])
  merge(texts.default)
  // Another one was chosen while these texts loaded.
  if (latestChoice !== code) return
  i18n.global.locale.value = code
  // Unhead updates these a task later, so the new texts would have the old direction for a frame.
  const { language, dir } = LOCALES.find((locale) => locale.code === code)!
  Object.assign(document.documentElement, { lang: language, dir })
}
