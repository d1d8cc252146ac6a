import { expect, test } from 'vitest'
import { type DraftDocument, draftPreview, isEmptyDraft } from './draftContent'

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
