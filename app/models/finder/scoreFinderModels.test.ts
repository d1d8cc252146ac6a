import type { ModelEntry } from '@api/records'
import { expect, test } from 'vitest'
import { parseSpecsById } from '../specs/modelSpecs'
import { testModel } from '../testing/testModel'
import type { FinderAnswers } from './finderQuestions'
import { scoreFinderModels } from './scoreFinderModels'

const score = (models: ModelEntry[], answers: FinderAnswers = { focus: 'everyday', rigor: 'relaxed' }) =>
  scoreFinderModels(models, parseSpecsById(models), answers)

const summaryOf = (models: ModelEntry[], answers?: FinderAnswers) =>
  score(models, answers).map(({ model, fitPct, reasons }) => {
    const words = reasons.map((reason) =>
      'rank' in reason ? `${reason.metric}#${reason.rank}` : reason.kind,
    )
    return [model.name, fitPct, ...words].join(' ')
  })

const byIntelligence = (...values: number[]) =>
  values.map((intelligence, index) => testModel('dcba'[index]!, { metrics: { intelligence } }))

test.each([
  [
    [10, 20, 30, 40],
    ['a 70 intelligence#1', 'b 47 intelligence#2', 'c 23 intelligence#3', 'd 0'],
  ],
  [
    [10, 20, 30],
    ['b 70', 'c 35', 'd 0'],
  ],
  [
    [40, 40, 10, 20],
    ['c 70 intelligence#1', 'd 70 intelligence#1', 'a 23 intelligence#3', 'b 0'],
  ],
  [[10], ['d 35']],
])('intelligence of %j ranks as %j', (values, summary) => {
  expect(summaryOf(byIntelligence(...values))).toEqual(summary)
})

test.each([
  ['everyday', 'critical', ['smart 54', 'honest 42', 'coder 4']],
  ['coding', 'relaxed', ['coder 60', 'smart 30', 'honest 10']],
  ['research', 'helpful', ['honest 68', 'smart 32', 'coder 0']],
  ['everything', 'relaxed', ['smart 45', 'coder 30', 'honest 25']],
] as const)('%s with %s weighs the metrics as %j', (focus, rigor, summary) => {
  const none = { 'intelligence-index': 0, 'coding-index': 0, 'aa-omniscience': 0 }
  const models = [
    testModel('smart', { metrics: { ...none, 'intelligence-index': 1 } }),
    // The preferred key wins over this one.
    testModel('coder', { metrics: { omniscience: 99, ...none, 'coding-index': 1 } }),
    testModel('honest', { metrics: { ...none, 'aa-omniscience': 1 } }),
  ]
  expect(summaryOf(models, { focus, rigor })).toEqual(summary)
})

test.each([
  [5, 'coding#1 intelligence#1 reasoning'],
  [-5, 'coding#1 intelligence#1 caution-invents'],
])('with an omniscience of %i the reasons are %s', (omniscience, reasons) => {
  const others = ['b', 'c', 'd'].map((name) => testModel(name, { metrics: { intelligence: 1, coding: 1 } }))
  const best = testModel('a', { metrics: { intelligence: 9, coding: 9, omniscience }, reasons: true })
  expect(summaryOf([...others, best], { focus: 'coding', rigor: 'relaxed' })[0]).toBe(`a 95 ${reasons}`)
})

test('deprecated models and models without metrics are left out', () => {
  const old = testModel('old', { metrics: { intelligence: 99 }, status: 'deprecated' })
  const results = score([old, testModel('unmeasured'), ...byIntelligence(10)])
  expect(results.map(({ model }) => model.name)).toEqual(['d'])
})
