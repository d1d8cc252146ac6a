import { expect, test } from 'vitest'
import { parseSettingsHash, settingsHash } from './useSettingsOverlay'
import { parseSupportHash, supportHash } from './useSupportOverlay'

test.each([
  ['#settings', true, null, null],
  ['#settings/profile', true, 'profile', null],
  ['#settings/profile/', true, 'profile', null],
  ['#settings/knowledge/a%2Fb', true, 'knowledge', 'a/b'],
  ['#settings/knowledge/%E0%A4%A', true, 'knowledge', null],
  ['#settings/unknown/x', true, null, null],
  ['#settingsX', false, null, null],
  ['', false, null, null],
])('%s', (hash, isOpen, tab, sub) => {
  expect(parseSettingsHash(hash)).toEqual({ isOpen, tab, sub })
})

test.each([
  ['#support', true, null],
  ['#support/', true, null],
  ['#support/a%20b', true, 'a b'],
  ['#support/%', true, null],
  ['#supportive', false, null],
])('%s', (hash, isOpen, ticketId) => {
  expect(parseSupportHash(hash)).toEqual({ isOpen, ticketId })
})

test('what is written is read back', () => {
  expect(parseSettingsHash(settingsHash('knowledge', 'ü/?#')).sub).toBe('ü/?#')
  expect(parseSupportHash(supportHash('ü/?#')).ticketId).toBe('ü/?#')
})
