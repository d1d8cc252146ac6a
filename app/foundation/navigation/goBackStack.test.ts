import { expect, test } from 'vitest'
import {
  findBackTarget,
  type GoBackEntry,
  type GoBackStack,
  parseStoredStack,
  recordVisit,
} from './goBackStack'

const place = (name: string, position: number, extra: Partial<GoBackEntry> = {}): GoBackEntry => ({
  name,
  params: {},
  query: {},
  hash: '',
  raw: `/${name}${extra.hash ?? ''}`,
  position,
  skip: false,
  ...extra,
})
const visit = (...places: GoBackEntry[]) =>
  places.reduce<GoBackStack>((stack, entry) => recordVisit(stack, entry, null), { entries: [], current: -1 })
const names = (stack: GoBackStack) => stack.entries.map(({ name }) => name).join(' ')
const target = (stack: GoBackStack) => {
  const here = stack.entries[stack.current] ?? null
  return findBackTarget(stack, here, ({ raw }) => raw)?.path ?? null
}

test('the sign-in pages and overlays of the same page are passed over', () => {
  expect(target(visit(place('sign-in', 0, { skip: true }), place('chat', 1)))).toBeNull()
  expect(target(visit(place('models', 0), place('chat', 1), place('chat', 2, { hash: '#settings' })))).toBe(
    '/models',
  )
})

test('a new page after going back takes the place of what lay ahead', () => {
  const stack = visit(place('a', 0), place('b', 1), place('c', 2), place('a', 0))
  expect([names(stack), stack.current]).toEqual(['a b c', 0])
  expect(names(recordVisit(stack, place('d', 1), null))).toBe('a d')
})

test('a back by push cuts the stack back to its target', () => {
  const stack = visit(place('a', 0), place('b', 1), place('c', 2))
  const back = recordVisit(stack, place('a', 3), 0)
  expect([names(back), back.current]).toEqual(['a', 0])
})

test('fifty places are remembered, over a reload too', () => {
  const stack = visit(...Array.from({ length: 51 }, (_, index) => place(`p${index}`, index)))
  expect([stack.entries.length, stack.entries[0]?.name]).toEqual([50, 'p1'])
  expect(parseStoredStack(JSON.stringify(stack.entries), 50)).toEqual(stack)
  for (const broken of [null, '{', 'null', '{"a":1}', '[null,{"name":1}]']) {
    expect(parseStoredStack(broken, 0)).toEqual({ entries: [], current: -1 })
  }
})
