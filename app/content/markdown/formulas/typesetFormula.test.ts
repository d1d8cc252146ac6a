import { expect, test } from 'vitest'
import { typesetFormula } from './typesetFormula'

test('a formula with references is drawn, with the names of their labels', async () => {
  const html = await typesetFormula(String.raw`x = 1 \text{ by }\eqref{eq:first_law}, \ref{b}`, false)
  const shown = html?.replace(/<annotation.*<\/annotation>|<[^>]+>/g, '')
  expect(shown).toContain('(eq:first_law),')
  expect(await typesetFormula(String.raw`\eqref`, false)).toBeNull()
})
