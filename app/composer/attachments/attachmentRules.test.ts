import { expect, test } from 'vitest'
import {
  checkAttachment,
  groupAttachmentRejections,
  matchesAllowedMediaType,
  mergeAttachments,
  partitionAttachments,
} from './attachmentRules'

const MB = 1024 * 1024
const rules = {
  allowedMimeTypes: ['image/*', 'application/pdf'],
  maxFiles: 3,
  maxFileSizeBytes: 5 * MB,
  requireSameMimeType: false,
}
const image = { mediaType: 'image/png', sizeBytes: 1000 }
const pdf = { mediaType: 'application/pdf', sizeBytes: 1000 }

test.each([
  ['IMAGE/PNG; q=1', ['image/*'], true],
  ['image', ['image/*'], false],
  ['imagex/png', ['image/*'], false],
  ['application/pdf; version=1.7', ['application/pdf'], true],
  ['text/x-odd', [' */* '], true],
  ['image/png', [], false],
])('%s under %o: %s', (mediaType, allowed, expected) => {
  expect(matchesAllowedMediaType(mediaType, allowed)).toBe(expected)
})

test.each([
  ['no rules', null, [], image, { code: 'unsupported-model' }],
  ['exactly the largest size', rules, [], { ...image, sizeBytes: 5 * MB }, null],
  ['an unknown size', rules, [], { ...image, sizeBytes: null }, null],
  [
    'too large comes before too many',
    rules,
    [image, image, image],
    { ...image, sizeBytes: 5 * MB + 1 },
    { code: 'too-large', maxFileSizeBytes: 5 * MB },
  ],
  ['a full list', rules, [image, image, image], image, { code: 'too-many', maxFiles: 3 }],
  [
    'never more than ten',
    { ...rules, maxFiles: 25 },
    Array(10).fill(image),
    image,
    { code: 'too-many', maxFiles: 10 },
  ],
  [
    'another kind of picture',
    { ...rules, requireSameMimeType: true },
    [image],
    { ...image, mediaType: 'image/webp' },
    null,
  ],
  [
    'another kind of file',
    { ...rules, requireSameMimeType: true },
    [image],
    pdf,
    { code: 'mixed-mime', expected: 'image' },
  ],
])('%s', (_, given, accepted, file, rejection) => {
  expect(checkAttachment(given, accepted, file)).toEqual({ eligible: !rejection, rejection })
})

test('the earliest files keep their places, and known ones are not added twice', () => {
  const files = ['a', 'b', 'c', 'd'].map((id) => ({ ...image, id }))
  const { accepted, rejected } = partitionAttachments(rules, files)
  expect(accepted).toEqual(files.slice(0, 3))
  expect(rejected).toEqual([{ file: files[3], rejection: { code: 'too-many', maxFiles: 3 } }])
  expect(mergeAttachments(rules, files.slice(0, 2), files)).toEqual({ next: accepted, added: [files[2]] })
})

test('refusals for one reason are told together', () => {
  const tooLarge = (size: number) => ({ code: 'too-large', maxFileSizeBytes: size * MB }) as const
  expect(
    groupAttachmentRejections([
      { name: 'a', rejection: tooLarge(20) },
      { name: 'b', rejection: { code: 'mime-not-allowed' } },
      { name: 'c', rejection: tooLarge(10) },
    ]),
  ).toEqual([
    { names: ['a', 'c'], rejection: tooLarge(20) },
    { names: ['b'], rejection: { code: 'mime-not-allowed' } },
  ])
})
