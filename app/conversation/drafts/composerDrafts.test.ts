import { expect, test } from 'vitest'
import {
  type DraftDocument,
  draftAt,
  draftPreview,
  isEmptyDraft,
  type StoredDrafts,
  withDraft,
  withMovedDraft,
} from './composerDrafts'

const paragraph = (...content: DraftDocument[]): DraftDocument => ({
  type: 'doc',
  content: [{ type: 'paragraph', content }],
})
const text = (value: string): DraftDocument => ({ type: 'text', text: value })
const draft = (json: DraftDocument) => ({ json, files: [] })

test('a mention alone is worth keeping, an empty paragraph is not', () => {
  const mention = paragraph({ type: 'mention', attrs: { label: 'Meridian 4' } })
  expect(draftPreview(mention)).toBe('@Meridian 4')
  expect(isEmptyDraft(draft(paragraph({ type: 'mention', attrs: {} })))).toBe(false)
  expect(isEmptyDraft(draft(paragraph(text('  \n '))))).toBe(true)
  expect(draftPreview(paragraph(text(`a  b\n${'c'.repeat(300)}`)))).toBe(`a b ${'c'.repeat(196)}`)
})

test('writing changes one draft only, and an empty one is deleted', () => {
  const at = { uid: 'u', workspaceId: 'w', key: 'c' }
  const hello = draft(paragraph(text('hello')))
  const others: StoredDrafts = { 'u:other:new': 'kept as it is' }
  const written = withDraft(others, at, hello, 1)
  expect(Object.keys(written)).toEqual(['u:other:new', 'u:w:c'])
  expect(withDraft(written, at, hello, 2)).toBe(written)
  expect(withDraft(written, at, draft(paragraph()), 2)).toEqual(others)
})

test('a moved draft is the same in its new place, and a kept text says where it stood', () => {
  const from = { uid: 'u', workspaceId: 'w', key: 'c' }
  const to = { uid: 'u', workspaceId: '', key: 'kept/1' }
  const origin = { workspace: 'Ours' }
  const file = { id: 'a', name: 'a.png', mediaType: 'image/png', sizeBytes: 1 }
  const written = { json: paragraph(text('hello')), files: [file], isComment: true }
  const moved = withMovedDraft(withDraft({}, from, written, 1), { from, to, origin })
  expect(Object.keys(moved)).toEqual(['u::kept/1'])
  expect(draftAt(moved, to)).toEqual({ ...written, origin })
  expect(draftAt(withMovedDraft(moved, { from: to, to: from }), from)).toEqual(written)
})
