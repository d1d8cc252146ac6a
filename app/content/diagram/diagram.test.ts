import { expect, test } from 'vitest'
import { DIAGRAM_FONT_STACK, rewriteDiagramInit } from './diagramTheme'
import { withoutAddresses } from './drawDiagram'

const configOf = (text: string) => JSON.parse(/%%\{init: (.*)\}%%/.exec(text)![1]!)

test('a standard theme becomes the application’s own', () => {
  const text = rewriteDiagramInit('  %%{init: {"theme":"dark"}}%% other words\ngraph TD')
  expect(text).toMatch(/^ {2}%%\{init: \{.*\}\}%%\ngraph TD$/)
  const config = configOf(text)
  expect(config).toMatchObject({ theme: 'base', fontFamily: DIAGRAM_FONT_STACK })
  expect(config.themeVariables).toMatchObject({
    primaryBorderColor: '#5c66ff',
    cScale11: '#38bdf8',
    git7: '#fb923c',
  })
})

test('the author’s own colours win', () => {
  const { themeVariables } = configOf(
    rewriteDiagramInit('%%{init: {"theme":"default","themeVariables":{"primaryColor":"#123456"}}}%%\npie'),
  )
  expect(themeVariables).toMatchObject({ primaryColor: '#123456', background: '#ffffff' })
})

test.each([
  '%%{init: {"theme":"forest"}}%%\ngraph TD',
  '%%{init: {theme:dark}}%%\ngraph TD',
  'graph TD\n%%{init: {"theme":"dark"}}%%',
])('%j stays as it is', (text) => expect(rewriteDiagramInit(text)).toBe(text))

test.each([
  'A@{ img: "https://evil.example/?q=1" }',
  'A@{ img: "//evil.example/x" }',
  'A@{ img: "https:evil.example" }',
  'A@{ img: "/\\evil.example" }',
  'A@{ img: "ht\ttps:evil.example" }',
  'A@{ img: "\\x68ttps:evil.example" }',
  'A@{ img: "&#104;ttps:evil.example" }',
  'A@{ img: "%68ttps:evil.example" }',
])('%j leads nowhere', (text) => {
  const address = /"(.*)"/.exec(withoutAddresses(text))![1]!
  expect(new URL(address, 'http://app.example/').host).toBe('app.example')
})
