import type { ModelEntry } from '@api/records'
import { expect, test } from 'vitest'
import { parseSpecsById } from '../specs/modelSpecs'
import { joinMetricValue } from '../specs/specFormat'
import { testModel } from '../testing/testModel'
import { buildMetricSeries } from './metricSeries'

const build = (models: ModelEntry[]) =>
  buildMetricSeries({
    models,
    specsById: parseSpecsById(models),
    label: ({ displayName }) => displayName,
    format: (value, unit) => ({ display: `${value}`, affix: `${unit}`, affixSide: 'end' }),
  })
const seriesOf = (values: number[]) =>
  build(values.map((score, index) => testModel(`model-${index}`, { metrics: { score } })))[0]!

test.each([
  [[73.2, 41, 12.5], 0, 73.2, 100, '20@72.68 40@45.36 60@18.03'],
  [[100, 50, 0], 0, 100, 100, '25@75 50@50 75@25 100@0'],
  [[30, 5, -12], -12, 30, 71.43, '-10@95.24 10@47.62 20@23.81 30@0'],
  [[1450, 1200], 0, 1450, 100, '500@65.52 1000@31.03'],
  [[2.5, 1.2], 0, 2.5, 100, '1@60 2@20'],
  [[-3, -7], -7, 0, 0, '-6@85.71 -4@57.14 -2@28.57'],
  [[0, 0], 0, 1, 100, '1@0'],
  [[105_000, 5], 0, 105_000, 100, ''],
])('the scale of %j', (values, min, max, zeroPct, ticks) => {
  const series = seriesOf(values)
  expect(series).toMatchObject({ min, max, zeroPct, hasNegative: min < 0 })
  expect(series.ticks.map(({ value, pct }) => `${value}@${pct}`).join(' ')).toBe(ticks)
})

test('twenty intervals are still drawn', () => {
  expect(seriesOf([100_000, 5]).ticks).toHaveLength(20)
})

test('bars stand on the zero line or hang from it', () => {
  expect(seriesOf([-12, 30]).bars.map(({ barStyle }) => barStyle)).toEqual([
    { bottom: '28.57%', height: '71.43%' },
    { top: '71.43%', height: '28.57%' },
  ])
})

test('the first model fixes unit and direction, ties keep their order, and one model makes no chart', () => {
  const series = build([
    testModel('a', { metrics: { lonely: 1, wait: { value: 3, unit: 'seconds', higherIsBetter: false } } }),
    testModel('c', { metrics: { wait: 1 }, company: 'Brio' }),
    testModel('b', { metrics: { wait: 1 }, company: 'Unknown' }),
  ])
  expect(
    series.map(({ bars }) => bars.map(({ name, figure, color }) => [name, joinMetricValue(figure), color])),
  ).toEqual([
    [
      ['c', '1seconds', 'var(--brand-brio)'],
      ['b', '1seconds', 'var(--brand-fallback)'],
      ['a', '3seconds', 'var(--brand-zorvan)'],
    ],
  ])
})
