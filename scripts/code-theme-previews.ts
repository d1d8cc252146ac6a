// Writes the code themes' colours from the highlighter's own themes: `npx tsx scripts/code-theme-previews.ts`
import { writeFileSync } from 'node:fs'
import { bundledThemes, normalizeTheme, type ThemeRegistrationResolved } from 'shiki'
import { DARK_CODE_THEMES, LIGHT_CODE_THEMES } from '../app/content/code/codeThemes.ts'

/** The scopes that show a kind of word, the most telling first. */
const SCOPES = {
  comment: ['comment'],
  keyword: ['keyword', 'keyword.control'],
  string: ['string', 'string.quoted'],
  func: ['entity.name.function', 'support.function'],
  number: ['constant.numeric', 'constant'],
  type: ['entity.name.type', 'support.type', 'entity.name', 'support.class'],
  variable: ['variable', 'variable.other', 'variable.other.readwrite'],
}

/** The colour of a scope: the longest selector that matches it wins, and of equals the last. */
function colorOf(theme: ThemeRegistrationResolved, scope: string): string | undefined {
  let best = { length: 0, color: undefined as string | undefined }
  for (const { scope: selectors = [], settings } of theme.settings) {
    for (const selector of [selectors].flat().flatMap((list) => list.split(','))) {
      const name = selector.trim()
      const matches = scope === name || scope.startsWith(`${name}.`)
      if (matches && settings.foreground && name.length >= best.length)
        best = { length: name.length, color: settings.foreground }
    }
  }
  return best.color
}

const colors: Record<string, string> = {}
const previews: Record<string, string> = {}
for (const id of [...DARK_CODE_THEMES, ...LIGHT_CODE_THEMES]) {
  const theme = normalizeTheme((await bundledThemes[id as keyof typeof bundledThemes]()).default)
  const words = Object.values(SCOPES).map(
    (scopes) => scopes.map((scope) => colorOf(theme, scope)).find(Boolean) ?? theme.fg,
  )
  colors[id] = `${theme.bg} ${theme.fg}`
  previews[id] = words.join(' ')
}
for (const [name, table] of Object.entries({ themeColors: colors, themePreviews: previews }))
  writeFileSync(`app/content/code/${name}.json`, `${JSON.stringify(table, null, 2)}\n`)
