import { expect, test } from 'vitest'
import { draftOf } from './draftContent'
import {
  inherit,
  isTaken,
  type Place,
  putInto,
  renamePlace,
  rewrite,
  textAt,
  type UnsentText,
} from './unsentText'

const place = (conversationId: string, fields: Partial<Place> = {}): Place => ({
  uid: 'u',
  workspaceId: 'w',
  conversationId,
  ...fields,
})
const text = (id: string, at: string | Place, fields: Partial<UnsentText> = {}): UnsentText => ({
  id,
  place: typeof at === 'string' ? place(at) : at,
  json: draftOf(id),
  files: [],
  windowId: 'mine',
  writtenAt: 1,
  ...fields,
})
/** In short: what has changed, and how. */
const summary = (changes: readonly UnsentText[]) =>
  changes.map(({ id, kept, windowId, place: { workspaceId, conversationId } }) =>
    [id, kept ?? `${workspaceId}/${conversationId}`, windowId].join(' '),
  )
const others = { windowId: 'other' }

test.each([
  ['its own text before a newer one', 'c', [text('b', 'c', others), text('a', 'c')], 'a'],
  ['another window’s in a conversation', 'c', [text('b', 'c', others)], 'b'],
  ['not another window’s new chat', 'new', [text('b', 'new', others)], undefined],
  ['not another workspace’s new chat', 'new', [text('a', place('new', { workspaceId: 'v' }))], undefined],
  ['a conversation whose workspace was unknown', 'c', [text('a', place('c', { workspaceId: '' }))], 'a'],
  ['no correction', 'c', [text('a', place('c', { messageId: 'm' }))], undefined],
  ['no kept text', 'c', [text('a', 'c', { kept: 'replaced' })], undefined],
])('a window shows %s', (_, at, texts, expected) => {
  expect(textAt(texts, place(at), 'mine')?.id).toBe(expected)
})

test('a text has one place, and what stood there is kept', () => {
  const kept = text('k', 'gone', { kept: 'lost', origin: ['Ours'] })
  const changes = putInto([text('a', 'c', others), kept], kept, place('c'), 'mine')
  expect(summary(changes)).toEqual(['k w/c mine', 'a replaced other'])
  expect(changes[0]!.origin).toBeUndefined()
})

test('all texts follow a conversation to its id, each window’s apart', () => {
  const texts = [text('a', 'local'), text('b', 'local', others), text('c', 'else')]
  const changes = renamePlace(texts, place('local'), place('id'), 'mine')
  expect(summary(changes)).toEqual(['a w/id mine', 'b w/id other'])
  const later = [...changes, text('d', 'local')]
  expect(summary(renamePlace(later, place('local'), place('id'), 'mine'))).toEqual([
    'd w/id mine',
    'a replaced mine',
  ])
})

test('a conversation’s new id changes no text’s workspace', () => {
  const texts = [text('a', place('local', { workspaceId: 'laboratory' }))]
  const from = place('local', { workspaceId: '' })
  expect(summary(renamePlace(texts, from, { conversationId: 'id' }, 'mine'))).toEqual([
    'a laboratory/id mine',
  ])
})

test.each([
  ['becomes this window’s', [], 'a w/new mine'],
  ['is kept if something stands there', [text('b', 'new')], 'a replaced other'],
])('what a closed window has left %s', (_, texts, expected) => {
  const left = text('a', 'new', others)
  expect(summary([inherit([left, ...texts], left, 'mine')])).toEqual([expected])
})

const seen = text('a', 'c')
test.each<[string, UnsentText | undefined, boolean, string]>([
  ['stays the same', seen, false, 'a w/c mine'],
  ['stays lost', { ...seen, ...others, kept: 'lost' }, false, 'a lost mine'],
  ['becomes another one if another window has written', { ...seen, writtenAt: 2 }, false, 'new w/c mine'],
  ['becomes another one if another window has sent it', undefined, true, 'new w/c mine'],
  ['… has replaced it', { ...seen, kept: 'replaced' }, true, 'new w/c mine'],
  ['… has used it elsewhere', text('a', 'd', others), true, 'new w/c mine'],
])('a text that is written on %s', (_, stored, taken, expected) => {
  expect(isTaken(seen, stored, 'mine')).toBe(taken)
  const next = rewrite({ seen, content: { ...seen, json: draftOf('more') }, stored, windowId: 'mine' })
  expect(summary([{ ...next, id: next.id === 'a' ? 'a' : 'new' }])).toEqual([expected])
})
