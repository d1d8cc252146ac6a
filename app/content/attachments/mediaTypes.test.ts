import { expect, it } from 'vitest'
import { attachmentExtension, mediaTypeExtension } from './mediaTypes'

it.each([
  ['application/pdf', 'PDF'],
  ['image/svg+xml', 'SVG+XML'],
  ['application/x-zip-compressed', 'ZIP-COMPRESSED'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'DOCUMENT'],
  ['text/plain; charset=utf-8', 'PLAIN'],
  ['text', null],
  [null, null],
])('labels %s', (mediaType, label) => {
  expect(mediaTypeExtension(mediaType)).toBe(label)
})

it.each([
  ['report.final.docx', 'DOCX'],
  ['.env', 'PLAIN'],
  ['notes', 'PLAIN'],
  ['data.backup', 'PLAIN'],
])('labels the file %s', (filename, label) => {
  expect(attachmentExtension({ filename, mediaType: 'text/plain' })).toBe(label)
})
