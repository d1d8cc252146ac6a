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

test('a draft that loses its place joins the one in its new place, with its files', () => {
  const lost = { uid: 'u', workspaceId: 'w', key: 'c' }
  const next = { uid: 'u', workspaceId: '', key: 'new' }
  const file = (id: string) => ({ id, name: `${id}.png`, mediaType: 'image/png', sizeBytes: 1 })
  const drafts = withDraft({}, lost, { json: null, files: [file('a')] }, 1)
  const both = withDraft(drafts, next, { json: paragraph(text('hello')), files: [file('b')] }, 2)
  expect(draftAt(withMovedDraft(both, lost, next, 3), next)).toEqual({
    json: paragraph(text('hello')),
    files: [file('b'), file('a')],
  })
  expect(withMovedDraft(both, lost, next, 3)).not.toHaveProperty('u:w:c')
})
