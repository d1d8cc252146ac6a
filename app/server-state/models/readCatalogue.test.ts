import { expect, test } from 'vitest'
import { readCatalogue } from './readCatalogue'

test('an answer that is no list is a failure', () => {
  expect(() => readCatalogue({ models: [] })).toThrow()
})

test('broken records and fields are dropped, the rest stays', () => {
  const broken = {
    id: '1',
    name: 'a',
    company: 7,
    tags: [null, { name: 'Fast' }],
    options: 'none',
    attachmentConstraints: {},
  }
  expect(readCatalogue([null, { id: '2' }, broken])).toEqual([
    {
      id: '1',
      name: 'a',
      displayName: 'a',
      tags: [{ name: 'Fast' }],
      options: [],
      attachmentConstraints: null,
    },
  ])
})
