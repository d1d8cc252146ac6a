import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import texts from '../app/ui/errors/texts/en.json'

/** Answers that clients read as "none yet" and never show. */
const SILENT = ['CUSTOM_INSTRUCTIONS_NOT_FOUND', 'FAVORITE_MODELS_NOT_FOUND', 'LABORATORY_NOT_INITIALIZED']

it('has a text for every error that the service answers', () => {
  const codes = readdirSync('service', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .flatMap((file) => [
      ...readFileSync(`service/${file}`, 'utf8').matchAll(
        /(?:ServiceError\(\s*\d+,|AnswerFailure\(|checkName\([^)]*,)\s*'([A-Z_]+)'/g,
      ),
    ])
    .map((match) => match[1]!)
  expect(codes.length).toBeGreaterThan(40)
  const missing = codes.filter((code) => !SILENT.includes(code) && !(`api.${code}` in texts))
  expect(missing).toEqual([])
})
