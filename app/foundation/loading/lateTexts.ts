import type { LocaleCode } from '../i18n/locales'
import { loadWithRetry } from './loadWithRetry'

export type Texts = Record<string, string>
/** A loader for each language. */
export type TextBundle = Record<LocaleCode, () => Promise<{ default: Texts }>>

const bundles: TextBundle[] = []
const loading = new Set<Promise<void>>()
let missing = 0
let current: { code: LocaleCode; merge: (texts: Texts) => void } | undefined

/** @public The build calls this from every module that names a key of the bundle. */
export function addLateTexts(bundle: TextBundle) {
  bundles.push(bundle)
  if (current) load(bundle, current)
}

/** Loads the known bundles, and all later ones, in another language. */
export function switchLateTexts(code: LocaleCode, merge: (texts: Texts) => void) {
  current = { code, merge }
  for (const bundle of bundles) load(bundle, current)
  return lateTextsLoaded()
}

/** Also resolves when a bundle fails to load, which is then retried in the background. */
export const lateTextsLoaded = () => Promise.all(loading)

/** True while texts are missing. Keys are never shown instead. */
export const areLateTextsMissing = () => missing > 0

function load(bundle: TextBundle, { code, merge }: NonNullable<typeof current>) {
  missing++
  const settled = new Promise<void>((resolve) => {
    loadWithRetry(bundle[code], resolve).then((texts) => {
      missing--
      resolve(merge(texts.default))
    })
  })
  loading.add(settled)
  settled.then(() => loading.delete(settled))
}
