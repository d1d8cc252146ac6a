import { expect, test } from 'vitest'
import { fieldVersions } from './fieldVersions'

const draft = { value: 'draft', base: 'old' }
const lists = { value: ['old', 'draft'], base: ['old', 'removed'] }

test.each([
  ['unchanged record', 'old', draft, false, 'draft', undefined],
  ['newer record', 'new', draft, false, 'new', { value: 'draft', isNewer: false }],
  ['newer record while writing', 'new', draft, true, 'draft', { value: 'new', isNewer: true }],
  ['saved draft', 'draft', draft, false, 'draft', undefined],
  ['space after the last word', 'old', { value: 'old ', base: 'old' }, true, 'old ', undefined],
  ['emptied field, newer record', 'new', { value: '', base: 'old' }, false, 'new', undefined],
  ['newer list', ['removed', 'new', 'old'], lists, true, ['new', 'old', 'draft'], undefined],
])('%s', (_, saved, edit, isBeingWritten, shown, other) => {
  expect(fieldVersions(saved, edit, isBeingWritten)).toEqual({ shown, other })
})
