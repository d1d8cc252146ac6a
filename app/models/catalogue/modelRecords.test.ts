import { autoModelMessageKey, isAutoModel } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { expect, it } from 'vitest'
import {
  companySectionId,
  findModelNamed,
  groupModelsByCompany,
  isModelAllowed,
  modelOutage,
} from './modelRecords'

const model = (name: string, company?: string) => ({ id: `id-${name}`, name, company }) as ModelEntry

it('knows automatic models by id and by name', () => {
  expect(['auto-eco', 'AUTO_ECO', 'auto', '', null].map(isAutoModel)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
  expect(autoModelMessageKey('auto-premium', 'description')).toBe('auto-models.premium.description')
})

it.each([
  ['auto_eco', 'AUTO_ECO'],
  ['GPT 4.1', 'gpt-4.1'],
  ['Au-To', 'AUTO'],
  ['au.to', 'au.to'],
  ['id-gpt-4.1', undefined],
  ['', undefined],
])('finds %s', (name, found) => {
  expect(findModelNamed(name, [model('gpt-4.1'), model('au.to')])?.name).toBe(found)
})

it('groups by company in the order of the first model', () => {
  const groups = groupModelsByCompany([model('a'), model('b', 'Anthropic'), model('c', 'Zorvan')])
  expect(groups.map(({ company, models }) => [company, models.length])).toEqual([
    ['Zorvan', 2],
    ['Anthropic', 1],
  ])
  expect(companySectionId('Moonshot AI')).toBe('models-company-moonshot-ai')
})

it('takes an outage without a reason for none', () => {
  expect(
    [{ reason: '   ' }, {} as { reason: string }, null, { reason: 'Down' }].map((outage) =>
      modelOutage({ outage }),
    ),
  ).toEqual([undefined, undefined, undefined, 'Down'])
})

it.each([
  ['lark', null, true],
  ['lark', [], true],
  ['lark', ['lark'], true],
  ['lark', ['heron'], false],
  ['auto-eco', ['heron'], true],
])('%s, where the workspace lists %o, is allowed: %s', (id, allowedIds, isAllowed) => {
  expect(isModelAllowed({ id }, allowedIds)).toBe(isAllowed)
})
