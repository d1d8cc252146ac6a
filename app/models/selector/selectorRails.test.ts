import { expect, test } from 'vitest'
import { testModel } from '../testing/testModel'
import { judgeStoredRail, modelsOfRail, providerRails } from './selectorRails'

const models = [testModel('a', { company: 'Brio' }), testModel('b'), testModel('c', { company: 'Brio' })]

test('companies get a rail in the order of their first model', () => {
  expect(providerRails(models).map(({ id, count }) => [id, count])).toEqual([
    ['provider:Brio', 2],
    ['provider:Other', 1],
  ])
})

test.each([
  ['provider:Brio', 'ac'],
  ['provider:Other', 'b'],
  ['favorites', 'ca'],
])('the rail %s holds %s', (rail, names) => {
  const held = modelsOfRail(rail, models, ['c', 'vanished', 'a', 'c'])
  expect(held.map(({ name }) => name).join('')).toBe(names)
})

test.each([
  ['all', undefined, undefined, 'keep'],
  ['nonsense', undefined, undefined, 'fall-back'],
  ['provider:Brio', undefined, [], 'undecided'],
  ['provider:Brio', models, undefined, 'keep'],
  ['provider:Gone', models, [], 'fall-back'],
  ['favorites', models, undefined, 'undecided'],
  ['favorites', models, ['vanished', 'b'], 'keep'],
  ['favorites', models, ['vanished'], 'fall-back'],
])('stored rail %s, case %#', (rail, catalogue, favorites, verdict) => {
  expect(judgeStoredRail(rail, catalogue, favorites)).toBe(verdict)
})
