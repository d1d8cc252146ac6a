import type { LocaleCode } from '../i18n/locales'
import { loadWithRetry } from './loadWithRetry'

export type Texts = Record<string, string>
/** A loader for each language. */
export type TextBundle = Record<LocaleCode, () => Promise<{ default: Texts }>>

const bundles: TextBundle[] = []
const loading = new Set<Promise<void>>()
let missing = 0
let store: TextStore | undefined

interface TextStore {
  /** The language on screen and, while its texts load, the next one. */
  languages: () => Iterable<LocaleCode>
  add: (code: LocaleCode, texts: Texts) => void
}

/** @public The build calls this from every module that names a key of the bundle. */
export function addLateTexts(bundle: TextBundle) {
  bundles.push(bundle)
  for (const code of store?.languages() ?? []) {
    const loaded = load(bundle, code)
    loading.add(loaded)
    void loaded.then(() => loading.delete(loaded))
  }
}

/** Loads the known bundles in another language. */
export function switchLateTexts(code: LocaleCode, texts: TextStore) {
  store = texts
  return Promise.all(bundles.map((bundle) => load(bundle, code)))
}

export const lateTextsLoaded = () => Promise.all(loading)

/** True while texts are missing. Keys are never shown instead. */
export const areLateTextsMissing = () => missing > 0

/** Also resolves when a bundle fails to load, which is then retried in the background. */
function load(bundle: TextBundle, code: LocaleCode) {
  missing++
  return new Promise<void>((resolve) => {
    loadWithRetry(bundle[code], resolve).then((texts) => {
      missing--
      resolve(store?.add(code, texts.default))
    })
  })
}
