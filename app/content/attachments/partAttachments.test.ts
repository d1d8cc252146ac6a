import { expect, it } from 'vitest'
import { computed } from 'vue'
import { deletedFiles } from '@/server-state/assets/localPictures'
import { attachmentStemFromUrl, attachmentsFromParts, isAttachmentExpired } from './partAttachments'

const base64 = 'QUJD'.repeat(16)

it.each([
  [{ type: 'image', image: '/files/a.png' }, 'image', '/files/a.png'],
  [{ type: ' file ', data: ' HTTPS://a.example/b ', mediaType: 'IMAGE/PNG' }, 'image', 'HTTPS://a.example/b'],
  [
    { type: 'file', data: `${base64}\n==`, mediaType: 'text/csv' },
    'file',
    `data:text/csv;base64,${base64}==`,
  ],
  [{ type: 'image', image: base64 }, undefined, undefined],
  [{ type: 'image', image: base64.slice(1), mediaType: 'image/png' }, undefined, undefined],
  [{ type: 'file', data: 'javascript:alert(1)', mediaType: 'text/html' }, undefined, undefined],
])('reads %j', (part, kind, url) => {
  const [attachment] = attachmentsFromParts([part])
  expect([attachment?.kind, attachment?.url]).toEqual([kind, url])
})

it.each([
  ['/files/abc123.png?x=1', 'abc123'],
  ['https://a.example/files/abc123.png#top', 'abc123'],
  ['/files/.env', '.env'],
  ['https://[', null],
  ['data:text/plain,a.b', null],
])('finds the stem of %s', (url, stem) => {
  expect(attachmentStemFromUrl({ url })).toBe(stem)
})

it('lets only stored files expire, after 30 days', () => {
  const day = 86_400_000
  const createdAt = new Date(0).toISOString()
  expect(isAttachmentExpired({ url: 'https://a.example/b' }, createdAt, 30 * day)).toBe(false)
  expect(isAttachmentExpired({ url: 'https://a.example/b' }, createdAt, 30 * day + 1)).toBe(true)
  expect(isAttachmentExpired({ url: 'https://a.example/b' }, 'some day', 99 * day)).toBe(false)
  expect(isAttachmentExpired({ url: 'blob:x' }, createdAt, 99 * day)).toBe(false)
})

it('leaves out a deleted file at once, and no other', () => {
  const parts = ['/files/1.png', '/files/11.png'].map((image) => ({ type: 'image', image }))
  const shown = computed(() => attachmentsFromParts(parts).map(({ url }) => url))
  expect(shown.value).toHaveLength(2)
  deletedFiles.add('1')
  expect(shown.value).toEqual(['/files/11.png'])
})
