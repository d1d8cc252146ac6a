import { expect, test } from 'vitest'
import { draftOf } from './draftContent'
import { listedAt, type Place, putInto, renamePlace, stays, textAt, type UnsentText } from './unsentText'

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
const closed = { windowId: 'closed' }
const WINDOWS = ['mine', 'closed'] as const

test.each([
  ['its own text before a newer one', 'c', [text('b', 'c', others), text('a', 'c')], 'a'],
  ['its own text before a closed window’s', 'new', [text('b', 'new', closed), text('a', 'new')], 'a'],
  ['what a closed window has left', 'new', [text('b', 'new', closed)], 'b'],
  ['another window’s in a conversation', 'c', [text('b', 'c', others)], 'b'],
  ['not another window’s new chat', 'new', [text('b', 'new', others)], undefined],
  ['not another workspace’s new chat', 'new', [text('a', place('new', { workspaceId: 'v' }))], undefined],
  ['a conversation whose workspace was unknown', 'c', [text('a', place('c', { workspaceId: '' }))], 'a'],
  ['no correction', 'c', [text('a', place('c', { messageId: 'm' }))], undefined],
  ['no kept text', 'c', [text('a', 'c', { kept: 'replaced' })], undefined],
])('a window shows %s', (_, at, texts, expected) => {
  expect(textAt(texts, place(at), WINDOWS)?.id).toBe(expected)
})

test('a conversation lists the texts that stood in it, a new chat all', () => {
  const correction = text('correction', place('c', { messageId: 'm' }))
  const draft = text('draft', 'c')
  const texts = [
    draft,
    text('left', 'c', closed),
    correction,
    text('another window’s', 'c', others),
    text('kept', 'c', { kept: 'replaced' }),
    text('lost', 'gone', { kept: 'lost' }),
    text('elsewhere', 'd', closed),
  ]
  const listed = (at: string, shown: UnsentText) =>
    listedAt(texts, place(at), shown, WINDOWS).map(({ id }) => id)
  expect(listed('c', draft)).toEqual(['left', 'kept'])
  expect(listed('c', correction)).toEqual(['left', 'kept'])
  expect(listed('new', text('empty', 'new'))).toEqual(['kept', 'lost'])
})

test('a text has one place, and what stood there is kept', () => {
  const kept = text('k', 'gone', { kept: 'lost', origin: ['Ours'] })
  const changes = putInto([text('a', 'c', others), kept], kept, place('c'), WINDOWS)
  expect(summary(changes)).toEqual(['k w/c mine', 'a replaced other'])
  expect(changes[0]!.origin).toBeUndefined()
})

test('all texts follow a conversation to its id, each window’s apart', () => {
  const texts = [text('a', 'local'), text('b', 'local', others), text('c', 'else')]
  const changes = renamePlace(texts, place('local'), place('id'), WINDOWS)
  expect(summary(changes)).toEqual(['a w/id mine', 'b w/id other'])
  const later = [...changes, text('d', 'local')]
  expect(summary(renamePlace(later, place('local'), place('id'), WINDOWS))).toEqual([
    'd w/id mine',
    'a replaced mine',
  ])
})

test('a conversation’s new id changes no text’s workspace', () => {
  const texts = [text('a', place('local', { workspaceId: 'council' }))]
  const from = place('local', { workspaceId: '' })
  expect(summary(renamePlace(texts, from, { conversationId: 'id' }, WINDOWS))).toEqual(['a council/id mine'])
})

test('another window’s new chat stays where it is when this one learns its workspace', () => {
  const unknown = place('new', { workspaceId: '' })
  const texts = [text('a', unknown), text('b', unknown, others)]
  expect(summary(renamePlace(texts, unknown, place('new'), WINDOWS))).toEqual(['a w/new mine'])
})

test.each<[string, UnsentText, boolean]>([
  ['with another window that went on with it', text('a', 'c', others), true],
  ['when this window takes it elsewhere', text('a', 'd'), true],
  ['when its place is lost', text('a', 'c', { ...others, kept: 'lost' }), true],
  ['not when another one has replaced it', text('a', 'c', { kept: 'replaced' }), false],
  ['not when another window has taken it elsewhere', text('a', 'd', others), false],
])('a text stays in its composer %s', (_, now, expected) => {
  expect(stays(now, place('c'), WINDOWS)).toBe(expected)
})

test('a closed window’s new chat is its own again once it has opened', () => {
  const left = text('a', 'new', closed)
  expect(stays(left, left.place, WINDOWS)).toBe(true)
  expect(stays(left, left.place, ['mine'])).toBe(false)
})
