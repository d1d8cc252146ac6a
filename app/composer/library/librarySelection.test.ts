import { expect, test } from 'vitest'
import { changeOfRange, deletedAmong, rangeBetween } from './librarySelection'

const RULES = { allowedMimeTypes: ['image/*'], maxFiles: 3, maxFileSizeBytes: 9, requireSameMimeType: false }
/** The rules refuse "c"; "x" is not listed, like a file that is still uploading. */
const filesOf = (ids: string) =>
  [...ids].map((id) => ({ id, mediaType: id === 'c' ? 'text/csv' : 'image/png', sizeBytes: 1 }))
const ROWS = filesOf('abcdef')

test.each([
  ['a', 'a', 'd', 'select', 'bd'],
  ['a', 'a', 'f', 'select', 'bd'],
  ['f', 'f', 'a', 'select', 'ed'],
  ['xa', 'a', 'f', 'select', 'b'],
  ['abf', 'd', 'a', 'deselect', 'ba'],
])('with %s ticked, the range from %s to %s would %s %s', (ticked, anchor, target, mode, ids) => {
  const range = rangeBetween(ROWS, anchor, target)!
  expect(changeOfRange(RULES, filesOf(ticked), range)).toEqual({ mode, changed: filesOf(ids) })
})

test.each([null, 'gone'])('the anchor %s gives no range', (anchor) => {
  expect(rangeBetween(ROWS, anchor, 'b')).toBeNull()
})

test.each([
  ['ac', false, 'b'],
  ['acd', true, 'b'],
  ['nma', true, ''],
  ['abc', true, ''],
])('when the list "abc" becomes "%s" (more pages: %s), "%s" of "bx" are deleted', (after, hasMore, ids) => {
  expect(deletedAmong([...'bx'], { before: [...'abc'], after: [...after], hasMore })).toEqual([...ids])
})
