import { expect, test, vi } from 'vitest'
import { listOf, readLeniently, readStrictly } from './checks'
import {
  brainGraph,
  conversationPage,
  councilPreset,
  invitation,
  modelEntry,
  workspace,
} from './recordSchemas'

const time = '2026-01-01T10:00:00Z'
const row = {
  id: 'a',
  title: 'The sky',
  workspaceId: 'w',
  parentId: 'w',
  status: 'IDLE',
  isPinned: false,
  pinnedAt: null,
  createdAt: time,
  updatedAt: time,
  history: null,
}
const lastMessage = { userId: null, content: null, role: 'ASSISTANT', updatedAt: time }

test('odd fields get a default, unusable rows are left out, and the console names both', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const odd = { ...row, id: 'b', createdAt: null, status: 'ASLEEP', lastMessage, localNote: 1 }
  const page = { conversations: [row, null, { ...row, id: undefined }, odd], totalPages: 1 }
  expect(readLeniently(conversationPage, page, 'the list').conversations).toEqual([
    row,
    { ...odd, createdAt: '', status: 'IDLE', lastMessage: { ...lastMessage, content: '' } },
  ])
  const fields = ['1', '2.id', '3.status', '3.createdAt', '3.lastMessage.content']
  const named = fields.map((field) => `conversations.${field}`).join(', ')
  expect(warn.mock.calls).toEqual([[`Unexpected in the list: ${named}`]])
  expect(readStrictly(conversationPage, page)).toBeNull()
})

test.each([
  ['members and times', workspace, { id: 'w', name: 'Home', members: null }, { members: [], createdAt: '' }],
  ['whether a workspace is enabled', workspace, { id: 'w' }, { enabled: true }],
  ['whether a preset is available', councilPreset, { key: 'k' }, { isAvailable: true }],
  ['all but the id of a sent invitation', invitation, { id: 'i' }, { status: 'PENDING' }],
  ['a title', brainGraph, { nodes: [{ id: 'n' }] }, { nodes: [{ id: 'n', title: '' }], edges: [] }],
  ['the tags of a model', modelEntry, { id: '1', name: 'a', tags: [null, { name: 'Fast' }] }, { tags: [{}] }],
])('%s may be missing', (_, schema, raw, read) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  expect(readLeniently<object>(schema, raw, 'a test')).toMatchObject(read)
})

test('a missing limit is none, and a number may come as text', () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const attachmentConstraints = { allowedMimeTypes: ['image/*'], maxFileSizeBytes: '2048' }
  const model = readLeniently(modelEntry, { id: '1', name: 'a', attachmentConstraints }, 'a test')
  expect(model.attachmentConstraints).toEqual({
    allowedMimeTypes: ['image/*'],
    maxFileSizeBytes: 2048,
    requireSameMimeType: false,
  })
})

test('a response without its list is a failure, not an empty list', () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  expect(() => readLeniently(listOf(modelEntry), { models: [] }, 'a test')).toThrow()
  expect(() => readLeniently(conversationPage, {}, 'a test')).toThrow()
})
