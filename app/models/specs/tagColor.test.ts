/*
 * Checks that six hex digits pass with their letter case kept, and that other text gives the
 * fallback.
 */
import { expect, test } from 'vitest'
import { tagColor } from './tagColor'

test.each([
  ['#0EA5e9', '#0EA5e9'],
  ['#fff', 'var(--metric-fallback)'],
  ['#0ea5e9; background: url(https://example.com)', 'var(--metric-fallback)'],
  ['', 'var(--metric-fallback)'],
])('the colour code "%s" is drawn as %s', (colorCode, color) => {
  expect(tagColor({ colorCode })).toBe(color)
})
