import type { CouncilPreset } from '@api/records'
import { expect, test } from 'vitest'
import { availableFirst, resolvePresetKey } from './councilPresets'

const preset = (key: string, isAvailable = true) => ({ key, isAvailable }) as CouncilPreset
const presets = [preset('a', false), preset('b'), preset('c')]

test('available presets come first, in the order of the service', () => {
  expect(availableFirst(presets).map(({ key }) => key)).toEqual(['b', 'c', 'a'])
})

test.each([
  ['a first visit takes the first available preset', presets, '', 'b'],
  ['a preset that is gone is replaced', presets, 'gone', 'b'],
  ['an unavailable preset stays chosen', presets, 'a', 'a'],
  ['nothing is chosen when nothing is available', [preset('a', false)], 'gone', ''],
  ['an empty list changes nothing', [], 'c', 'c'],
])('%s', (_, list, remembered, expected) => {
  expect(resolvePresetKey(list, remembered)).toBe(expected)
})
