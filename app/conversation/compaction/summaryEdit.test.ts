import { expect, test } from 'vitest'
import { canSaveSummary } from './summaryEdit'

test.each([
  ['unchanged', 'summary', 'summary', false],
  ['only spaces added', 'summary ', 'summary', true],
  ['emptied', ' \n', 'summary', false],
  ['800 words', 'word '.repeat(800), '', true],
  ['801 Japanese words', `${'猫と'.repeat(400)}犬`, '', false],
  ['801 words', 'word '.repeat(801), '', false],
])('%s', (_, text, saved, canSave) => {
  expect(canSaveSummary(text, saved)).toBe(canSave)
})
