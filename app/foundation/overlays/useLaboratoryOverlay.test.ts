import { expect, test } from 'vitest'
import { parseLaboratoryHash } from './useLaboratoryOverlay'

test.each([
  ['#laboratory', true, null],
  ['#laboratory/research', true, 'research'],
  ['#laboratory/Council', true, null],
  ['#laboratory/council/more', true, null],
  ['#laboratory-council', false, null],
  ['', false, null],
])('the hash "%s"', (hash, open, exhibit) => {
  expect(parseLaboratoryHash(hash)).toEqual({ open, exhibit })
})
