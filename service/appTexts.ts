/*
 * Loads the app's own JSON texts once, at import, so a missing or malformed file stops the service
 * from starting.
 */
import { readFileSync } from 'node:fs'
import { LOCALES } from '../app/foundation/i18n/locales'

const TOPICS = ['models', 'models/council-presets', 'content']

const readTopic = (topic: string, locale: string) =>
  JSON.parse(readFileSync(new URL(`../app/${topic}/texts/${locale}.json`, import.meta.url), 'utf8'))

/**
 * Topics are merged in order: a key in two of them keeps the later text.
 */
const texts: Record<string, Record<string, string>> = Object.fromEntries(
  LOCALES.map(({ code }) => [code, Object.assign({}, ...TOPICS.map((topic) => readTopic(topic, code)))]),
)

/** A text in the words that the app itself uses. */
export const appText = (key: string, locale: string): string | undefined => texts[locale]?.[key]
