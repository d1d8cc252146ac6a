import { expect, it } from 'vitest'
import { toVisualRuns } from './pdf'

it.each([
  ['left to right', 'ltr', ['left to right']],
  ['سلام دنیا', 'rtl', ['سلام دنیا']],
  ['با Vue کار کن', 'rtl', [' کار کن', 'Vue', 'با ']],
  // The shaper turns digits of this script round once more.
  ['سال ۱۴۰۳ بود', 'rtl', [' بود', '۳۰۴۱', 'سال ']],
  ['(سلام)', 'rtl', [')سلام(']],
] as const)('%s stands on the page as %s', (line, direction, runs) => {
  expect(toVisualRuns(line, direction)).toEqual(runs)
})
