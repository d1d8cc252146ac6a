import { readFileSync } from 'node:fs'
import { LOCALES } from './locales'

const TOPICS = ['models', 'models/council-presets', 'content']

const readTopic = (topic: string, locale: string) =>
  JSON.parse(readFileSync(new URL(`../app/${topic}/texts/${locale}.json`, import.meta.url), 'utf8'))

const texts: Record<string, Record<string, string>> = Object.fromEntries(
  LOCALES.map((locale) => [locale, Object.assign({}, ...TOPICS.map((topic) => readTopic(topic, locale)))]),
)

/** A text in the words that the app itself uses. */
export const appText = (key: string, locale: string): string | undefined => texts[locale]?.[key]
