import { expect, test } from 'vitest'
import { DIAGRAM_FONT_STACK, rewriteDiagramInit } from './diagramTheme'
import { isSafeCssValue } from './safeCssValue'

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
  ['rgb(1, 2, 3)', true],
  ['translate(4, 5) rotate(-90)', true],
  ['url("#diagram-1_arrow")', true],
  ['0 0 0 calc((1px + 2px) * 2) var(--page)', true],
  ['url(https://evil.example)', false],
  ['URL(/auth/sign-out)', false],
  ['url(#a), url(//evil.example)', false],
  ['\\75rl(//evil.example)', false],
  ['-webkit-image-set("//evil.example" 1x)', false],
  ['var(--none, src("//evil.example"))', false],
  ['"</style><img>"', false],
])('the style value %s is kept: %s', (value, isKept) => expect(isSafeCssValue(value)).toBe(isKept))
