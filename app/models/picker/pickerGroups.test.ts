import type { ModelEntry } from '@api/records'
import { expect, test } from 'vitest'
import { groupPickerModels, pickerCandidates } from './pickerGroups'

const model = (name: string, company = '', extra: Partial<ModelEntry> = {}): ModelEntry => ({
  id: name,
  name,
  displayName: name,
  description: '',
  company,
  ...extra,
})
const legacy = [
  {
    id: 'o',
    name: 'lifecycle.config',
    value: '{"version":1,"status":"deprecated"}',
    createdAt: '',
    updatedAt: '',
  },
]
const rules = { allowedMimeTypes: ['image/*'], maxFiles: 1, maxFileSizeBytes: 1, requireSameMimeType: false }
const catalogue = [
  model('alpha', 'A'),
  model('beta', 'B', { attachmentConstraints: rules }),
  model('gamma', 'A', { options: legacy }),
  model('delta'),
]
const show = (query: string) =>
  groupPickerModels(pickerCandidates(catalogue, { query }), ['beta', 'gone', 'alpha'], query)
    .map(({ key, models }) => `${key}=${models.map(({ name }) => name)}`)
    .join(' ')

test('favourites lead until somebody searches; old models come last', () => {
  expect(show('')).toBe(
    'favorites=beta,alpha company:A=alpha company:B=beta company:Other=delta legacy=gamma',
  )
  expect(show('alpha')).toBe('company:A=alpha')
})

test('filters', () => {
  const names = (filter: object) =>
    pickerCandidates(catalogue, { query: '', ...filter }).map(({ name }) => name)
  expect(names({ requireAttachments: true })).toEqual(['beta'])
  expect(names({ allowedModelIds: ['delta'] })).toEqual(['delta'])
  expect(names({ allowedModelIds: [] })).toHaveLength(4)
})
