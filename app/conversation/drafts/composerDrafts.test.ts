import { expect, test } from 'vitest'
import {
  type DraftDocument,
  draftPreview,
  isEmptyDraftDocument,
  type StoredDrafts,
  withDraft,
} from './composerDrafts'

const paragraph = (...content: DraftDocument[]): DraftDocument => ({
  type: 'doc',
  content: [{ type: 'paragraph', content }],
})
const text = (value: string): DraftDocument => ({ type: 'text', text: value })

test('a mention alone is worth keeping, an empty paragraph is not', () => {
  const mention = paragraph({ type: 'mention', attrs: { label: 'Meridian 4' } })
  expect(draftPreview(mention)).toBe('@Meridian 4')
  expect(isEmptyDraftDocument(paragraph({ type: 'mention', attrs: {} }))).toBe(false)
  expect(isEmptyDraftDocument(paragraph(text('  \n ')))).toBe(true)
  expect(draftPreview(paragraph(text(`a  b\n${'c'.repeat(300)}`)))).toBe(`a b ${'c'.repeat(196)}`)
})

test('the fifty newest drafts of a workspace stay, others are not touched', () => {
  let drafts: StoredDrafts = { 'u:other:new': 'kept as it is' }
  for (let index = 0; index < 51; index++) {
    drafts = withDraft(drafts, 'u:w:', `c${index}`, paragraph(text('hello')), index)!
  }
  expect(Object.keys(drafts)).toHaveLength(51)
  expect(drafts).not.toHaveProperty('u:w:c0')
  expect(withDraft(drafts, 'u:w:', 'c50', paragraph(text('hello')), 99)).toBeNull()
  expect(withDraft(drafts, 'u:w:', 'c50', paragraph(), 99)).not.toHaveProperty('u:w:c50')
})
