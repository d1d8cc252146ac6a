import { expect, test } from 'vitest'
import { CODE_THEME_PREVIEWS } from './codeThemePreviews'
import { DARK_CODE_THEMES, LIGHT_CODE_THEMES, resolveCodeTheme } from './codeThemes'

test.each([
  [null, 'dark', 'vitesse-dark'],
  ['github-light', 'dark', 'vitesse-dark'],
  ['red', 'light', 'vitesse-light'],
  ['nord', 'dark', 'nord'],
] as const)('%s in %s mode is %s', (stored, mode, expected) => {
  expect(resolveCodeTheme(stored, mode)).toBe(expected)
})

test('every theme has a preview, with colours that a browser reads', () => {
  expect(Object.keys(CODE_THEME_PREVIEWS)).toEqual([...DARK_CODE_THEMES, ...LIGHT_CODE_THEMES])
  for (const { label, ...colors } of Object.values(CODE_THEME_PREVIEWS))
    for (const color of Object.values(colors))
      expect(color, label).toMatch(/^#([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i)
  expect(CODE_THEME_PREVIEWS['github-dark-high-contrast']!.label).toBe('GitHub Dark High Contrast')
})
