import type { Asset } from '@api/records'
import { expect, test } from 'vitest'
import { acceptedAttachmentKinds, formatAttachmentSize, toAttachmentView } from './attachmentView'

test.each([
  [null, null],
  [999, '999 B'],
  [1024, '1 KB'],
  [1_500_000, '1.4 MB'],
  [1024 ** 2 - 1, '1 MB'],
  [20 * 1024 ** 2, '20 MB'],
  [5000 * 1024 ** 4, '5000 TB'],
])('%s bytes are %s', (bytes, expected) => {
  expect(formatAttachmentSize(bytes, 'en')).toBe(expected)
})

test('sizes have the digits of the interface', () => {
  expect(formatAttachmentSize(1_500_000, 'fa')).toBe('۱٫۴ مگابایت')
  expect(formatAttachmentSize(1_500_000, 'es')).toBe('1,4 MB')
})

test('a name of blanks is none, and so is a size of 0', () => {
  const asset = { originalFilename: '  ', sizeBytes: 0 } as Asset
  expect(toAttachmentView(asset)).toMatchObject({ filename: null, sizeBytes: null })
})

test.each([
  [
    ['text/csv', 'image/*', 'application/json', 'image/png'],
    ['image', 'text'],
  ],
  [['application/zip', '*/*'], ['all']],
])('%o are shown as %o', (allowedMimeTypes, kinds) => {
  const rules = { allowedMimeTypes, maxFiles: 1, maxFileSizeBytes: 1, requireSameMimeType: false }
  expect(acceptedAttachmentKinds(rules)).toEqual(kinds)
})
