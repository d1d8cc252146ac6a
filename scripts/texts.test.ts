import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { LOCALES } from '../app/foundation/i18n/locales.ts'
import { textFiles } from './vite-room-texts.ts'

const read = (file: string): Record<string, string> => JSON.parse(readFileSync(file, 'utf8'))
const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort().join(' ')

test('every language has every text, with the same placeholders', () => {
  const faults = textFiles('fa').flatMap((persian) => {
    const source = read(persian)
    return LOCALES.flatMap(({ code }) => {
      const file = persian.replace(/fa\.json$/, `${code}.json`)
      const texts = read(file)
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
    for (const key of Object.keys(read(file))) {
      if (owners.has(key)) doubles.push(`${key}: ${owners.get(key)} and ${file}`)
      owners.set(key, file)
    }
  }
  expect(doubles).toEqual([])
})
