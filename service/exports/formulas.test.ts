import { expect, it, onTestFinished } from 'vitest'
import { startTypesetter } from './formulas'

const open = (timeLimitMs?: number) => {
  const { typeset, stop } = startTypesetter(timeLimitMs)
  onTestFinished(stop)
  return (tex: string) => typeset(tex, true)
}

it('draws a formula the same whatever others have defined before it', async () => {
  const typeset = open()
  const formula = '\\begin{equation}\\label{eq:area} \\frac{1}{2} \\pi r^2 \\end{equation}'
  const drawing = await typeset(formula)
  expect(drawing).toMatchObject({ svg: expect.stringContaining('<svg') })
  await typeset('\\renewcommand{\\pi}{3}\\def\\frac#1#2{42} x')
  expect(await typeset(formula)).toEqual(drawing)
})

it('writes Persian words in one piece, and gives a numbered formula its width', async () => {
  const drawing = await open()('سرعت متوسط = \\frac{\\text{کل مسافت}}{t_{۱}} \\tag{۱}')
  expect(drawing!.svg).toMatch(/>سرعت متوسط<.*>کل مسافت</)
  expect(drawing!.width).toBeGreaterThan(10)
})

it('reads no files', async () => {
  expect(await open()('\\mmlToken{mglyph}[src="/picture.png" width="9em" height="9em"]{}')).toBeNull()
})

it('gives up on a formula that would take hours', async () => {
  const typeset = open(3000)
  expect(await typeset(`\\def\\a#1{\\sqrt{#1#1}}${'\\a{'.repeat(40)}x${'}'.repeat(40)}`)).toBeNull()
  expect(await typeset('x')).toBeNull()
})
