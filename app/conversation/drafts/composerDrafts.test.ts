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

test('the fifty newest drafts of a workspace stay, others are not touched', () => {
  const at = (key: string) => ({ uid: 'u', workspaceId: 'w', key })
  const hello = draft(paragraph(text('hello')))
  let drafts: StoredDrafts = { 'u:other:new': 'kept as it is' }
  for (let index = 0; index < 51; index++) drafts = withDraft(drafts, at(`c${index}`), hello, index)
  expect(Object.keys(drafts)).toHaveLength(51)
  expect(drafts).not.toHaveProperty('u:w:c0')
  expect(withDraft(drafts, at('c50'), hello, 99)).toBe(drafts)
  expect(withDraft(drafts, at('c50'), draft(paragraph()), 99)).not.toHaveProperty('u:w:c50')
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
