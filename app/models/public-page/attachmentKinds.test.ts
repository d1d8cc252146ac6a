import { expect, test } from 'vitest'
import { modelAttachmentKinds } from './attachmentKinds'

test.each([
  [
    ['image/png', 'application/pdf', 'image/*'],
    ['images', 'pdf'],
  ],
  [
    ['text/csv', 'application/json', 'text/*'],
    ['excel', 'text'],
  ],
  [['application/vnd.openxmlformats-officedocument.wordprocessingml.document'], ['word']],
  [
    ['image/svg+xml', 'application/zip'],
    ['images', 'other'],
  ],
])('%j are of the kinds %j', (types, kinds) => {
  expect(modelAttachmentKinds(types).map(({ key }) => key)).toEqual(kinds)
})
