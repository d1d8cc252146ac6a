import { expect, test } from 'vitest'
import type { ResearchSetup } from '@/foundation/preferences/preferences'
import { groupResearchModels } from './researchModelGroups'
import { resolveResearchSetup } from './researchSetup'

const NOTHING_STORED = { researchModel: '', synthesisModel: '', depth: 0, breadth: 0 }
const availableModels = [{ modelName: 'a' }, { modelName: 'b' }]

test.each([
  [{}, {}, { researchModel: 'a', synthesisModel: 'a', depth: 2, breadth: 3 }],
  [{}, { defaultDepth: 3, defaultBreadth: 1 }, { depth: 3, breadth: 1 }],
  [{ researchModel: 'gone', synthesisModel: 'b' }, {}, { researchModel: 'a', synthesisModel: 'b' }],
  [{ researchModel: 'b' }, { availableModels: [] }, { researchModel: '', synthesisModel: '' }],
  [{ depth: 2.5, breadth: 99 }, {}, { depth: 3, breadth: 5 }],
  [{ depth: '3', breadth: -2, researchModel: 7 }, {}, { depth: 1, breadth: 1, researchModel: 'a' }],
  [{ depth: 3 }, { maxDepth: 0 }, { depth: 1 }],
])('the stored setup %o under %o', (stored, config, expected) => {
  const setup = { ...NOTHING_STORED, ...stored } as ResearchSetup
  expect(resolveResearchSetup(setup, { availableModels, ...config })).toMatchObject(expected)
})

test.each([
  ['', 'favorites: b a; company:Halden: a c; company:other-companies: b'],
  [' ALDER ', 'company:Halden: a'],
  ['nothing', ''],
])('the models for the search "%s"', (search, expected) => {
  const entry = { id: '1', company: 'Halden' }
  const models = [
    { name: 'a', label: 'Alder', entry },
    { name: 'b', label: 'b', entry: undefined },
    { name: 'c', label: 'Cedar', entry },
  ]
  const groups = groupResearchModels(models, ['b', 'unlisted', 'a'], search)
  const lines = groups.map((group) => `${group.key}: ${group.models.map(({ name }) => name).join(' ')}`)
  expect(lines.join('; ')).toBe(expected)
})
