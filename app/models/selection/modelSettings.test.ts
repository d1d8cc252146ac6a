import type { ModelOption } from '@api/records'
import { describe, expect, it } from 'vitest'
import { metricLabelFromKey, metricUnitKind } from '../specs/metricUnits'
import { lifecycleStyle, parseModelSpecs } from '../specs/modelSpecs'
import { clampReasoningEffort, parseReasoningConfig, type ReasoningEffort } from './reasoningConfig'

const withOptions = (values: Record<string, unknown>) => ({
  options: Object.entries(values).map(
    ([name, value]) =>
      ({ name, value: typeof value === 'string' ? value : JSON.stringify(value) }) as ModelOption,
  ),
})

describe('reasoning configuration', () => {
  it.each<[unknown, boolean, boolean, string, string | null]>([
    [
      { mode: 'enabled', efforts: ['low', 'medium', 'high'], default: 'medium' },
      true,
      false,
      'low,medium,high',
      'medium',
    ],
    [{ mode: 'adaptive', efforts: ['max', 'low'] }, true, true, 'low,max', null],
    [{ mode: 'Disabled', efforts: ['low'] }, false, false, 'low', null],
    [{ enabled: false, efforts: ['low'] }, false, false, 'low', null],
    [{ type: 'enabled', values: ['low', 'high'], defaultEffort: 'high' }, true, false, 'low,high', 'high'],
    [{ efforts: ['high', 'banana', 'low', 'HIGH', 'high'], default: 'max' }, true, false, 'low,high', null],
    [{ efforts: 'low' }, false, false, '', null],
    ['no JSON', false, false, '', null],
    ['null', false, false, '', null],
  ])('reads %j', (value, enabled, adaptive, efforts, preferred) => {
    const config = parseReasoningConfig(withOptions({ 'reasoning.config': value }))
    expect({ ...config, efforts: config.efforts.join() }).toEqual({
      enabled,
      adaptive,
      efforts,
      default: preferred,
    })
  })

  it.each<[string, ReasoningEffort[], string]>([
    ['medium', ['low', 'high'], 'low'],
    ['xhigh', ['low', 'max'], 'max'],
    ['minimal', ['medium', 'high'], 'medium'],
    ['unheard of', ['medium', 'high'], 'medium'],
    ['max', [], 'max'],
  ])('snaps %s to %j', (effort, efforts, nearest) => {
    expect(
      clampReasoningEffort(effort as ReasoningEffort, {
        enabled: true,
        adaptive: false,
        default: null,
        efforts,
      }),
    ).toBe(nearest)
  })
})

it('reads each specification by itself', () => {
  const metrics = [
    { key: 'coding-index', value: 53 },
    { key: 'latency', value: 2, unit: 'seconds', higherIsBetter: false },
    { key: 'text', value: '53' },
    { key: '', value: 1 },
    null,
  ]
  const specs = parseModelSpecs(
    withOptions({
      'knowledge.cutoff': '{broken',
      'lifecycle.config': { status: 'Sunset' },
      'evaluation.artificial-analysis': { metrics },
    }),
  )
  expect(specs).toEqual({
    cutoff: null,
    lifecycle: 'sunset',
    metrics: [
      { key: 'coding-index', value: 53, unit: null, higherIsBetter: true },
      { key: 'latency', value: 2, unit: 'seconds', higherIsBetter: false },
    ],
  })
  expect(lifecycleStyle('sunset')).toBe(lifecycleStyle(null))
  expect(parseModelSpecs(withOptions({ 'lifecycle.config': { status: 'Active' } })).lifecycle).toBeNull()
})

it.each([
  [null, 50, 'percent'],
  [null, 137, 'number'],
  ['index', 55, 'percent'],
  ['bytes', 50, 'number'],
  ['ms', 50, 'seconds'],
  ['Tokens per second', 50, 'tokens-per-second'],
  ['arena score', 1200, 'elo'],
  ['US$', 3, 'usd'],
  ['pts', 3, 'points'],
])('takes %s with %d for %s', (unit, value, kind) => {
  expect(metricUnitKind(unit, value)).toBe(kind)
})

it('makes words of a metric’s key', () => {
  expect(metricLabelFromKey('aa-omniscience-index')).toBe('Aa Omniscience')
})
