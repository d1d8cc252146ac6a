import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { LOCALES } from '../app/foundation/i18n/locales.ts'
import { readTexts, textFiles } from './vite-room-texts.ts'

const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort().join(' ')

test('every language has every text, with the same placeholders', () => {
  const faults = textFiles('fa').flatMap((persian) => {
    const source = readTexts(persian)
    return LOCALES.flatMap(({ code }) => {
      const file = persian.replace(/fa\.json$/, `${code}.json`)
      const texts = readTexts(file)
      const keys = new Set([...Object.keys(source), ...Object.keys(texts)])
      return [...keys]
        .filter(
          (key) =>
            placeholders(source[key] ?? '-') !== placeholders(texts[key] ?? '- {missing}') || !source[key],
        )
        .map((key) => `${file.replace(/^.*\/app\//, '')}: ${key}`)
    })
  })
  expect(faults).toEqual([])
})

test('no two rooms use one key', () => {
  const owners = new Map<string, string>()
  const doubles: string[] = []
  for (const file of textFiles('fa')) {
    for (const key of Object.keys(readTexts(file))) {
      if (owners.has(key)) doubles.push(`${key}: ${owners.get(key)} and ${file}`)
      owners.set(key, file)
    }
  }
  expect(doubles).toEqual([])
})

test('every key that the code names has a text', () => {
  const known = new Set(textFiles('fa').flatMap((file) => Object.keys(readTexts(file))))
  // The first argument, or both results of a condition there.
  const call =
    /(?:\$t|\btranslate)\(\s*(?:[^,()?]*\?\s*'([^']+)'\s*:\s*)?'([^']+)'\s*[,)]|\stext-key="([^"]+)"/g
  const unknown = readdirSync('app', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.(ts|vue)$/.test(file))
    .flatMap((file) =>
      [...readFileSync(`app/${file}`, 'utf8').matchAll(call)]
        .flatMap((match) => match.slice(1))
        .filter((key) => key && !known.has(key))
        .map((key) => `${file}: ${key}`),
    )
  expect(unknown).toEqual([])
})
