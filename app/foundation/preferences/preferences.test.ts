// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'

beforeEach(() => {
  vi.unstubAllGlobals()
  localStorage.clear()
  vi.resetModules()
})

const load = () => import('./preferences')

test.each([
  ['chatPreferredBackground', 'pattern', 'chatBackground', 'dots'],
  ['ombrix:brain-map-background', 'waves', 'brainMapBackground', 'none'],
  [
    'ombrix:research-setup',
    '{"depth":3}',
    'researchSetup',
    { researchModel: '', synthesisModel: '', depth: 3, breadth: 0 },
  ],
  [
    'ombrix:research-setup',
    'null',
    'researchSetup',
    { researchModel: '', synthesisModel: '', depth: 0, breadth: 0 },
  ],
  ['ombrix:shortcut-overrides', '[1]', 'shortcutOverrides', {}],
  ['forcePotato', 'true', 'reduceMotion', true],
] as const)('%s stored as %s', async (key, stored, name, expected) => {
  localStorage.setItem(key, stored)
  expect((await load()).usePreference(name).value).toEqual(expected)
})

test('every preference has a storage key of its own', async () => {
  const keys = Object.values((await load()).PREFERENCES).map(({ key }) => key)
  expect(keys).toEqual([...new Set(keys)])
})

test('a reset shows at once, and the defaults are stored again', async () => {
  const { usePreference, resetAllPreferences } = await load()
  const width = usePreference('chatWidth')
  width.value = 'expanded'
  localStorage.setItem('composer-web-search', 'true')
  resetAllPreferences()
  expect(width.value).toBe('compact')
  expect(localStorage.getItem('chatPreferredWidth')).toBe('compact')
  expect(localStorage.getItem('composer-web-search')).toBeNull()
})

test('a change is stored after the first reader has gone', async () => {
  const { usePreference } = await load()
  const scope = effectScope()
  const width = scope.run(() => usePreference('chatWidth'))!
  scope.stop()
  width.value = 'expanded'
  expect(localStorage.getItem('chatPreferredWidth')).toBe('expanded')
})

test('two windows never answer each other', async () => {
  const { usePreference } = await load()
  const width = usePreference('chatWidth')
  const setItem = vi.fn()
  vi.stubGlobal('localStorage', { getItem: () => 'expanded', setItem })
  window.dispatchEvent(new StorageEvent('storage', { key: 'chatPreferredWidth', newValue: 'expanded' }))
  expect(width.value).toBe('expanded')
  expect(setItem).not.toHaveBeenCalled()
  width.value = 'compact'
  expect(setItem).toHaveBeenCalledOnce()
})

test('blocked storage leaves preferences that work', async () => {
  const blocked = () => {
    throw new Error('blocked')
  }
  vi.stubGlobal('localStorage', { getItem: blocked, setItem: blocked, removeItem: blocked })
  const { usePreference, resetAllPreferences } = await load()
  const width = usePreference('chatWidth')
  width.value = 'expanded'
  resetAllPreferences()
  expect(width.value).toBe('expanded')
})
