import { expect, test } from 'vitest'
import { fitColumns } from './fitColumns'

test.each([
  ['keep their lines whole if these fit', [60, 30], [20, 30], [60, 30]],
  ['share what short ones leave', [20, 300, 300], [20, 30, 30], [20, 40, 40]],
  ['cut no word if all words fit', [300, 300], [20, 70], [30, 70]],
  ['are alike if the words don’t fit', [300, 300], [80, 60], [50, 50]],
])('columns %s', (_, lines, words, expected) => {
  const columns = lines.map((line, index) => ({ line, word: words[index]! }))
  expect(fitColumns(columns, 100).map(Math.round)).toEqual(expected)
})
