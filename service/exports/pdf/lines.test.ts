import { expect, it } from 'vitest'
import { breakLines, isolated, toWritten } from './lines'

const style = { faces: ['regular', 'world'] as const, size: 1 }
const lay = (text: string, direction: 'ltr' | 'rtl', width: number) =>
  Array.from(
    breakLines([{ text, style }], direction, width, ({ length }) => length),
    ({ runs }) => runs,
  )

it.each([
  ['left to right', 'ltr', ['left to right']],
  ['سلام دنیا', 'rtl', ['دنیا', ' ', 'سلام']],
  ['با Vue کار', 'rtl', ['کار', ' ', 'Vue', ' ', 'با']],
  // The writer turns round digits of this script once more.
  ['سال ۱۴۰۳', 'rtl', ['۳۰۴۱', ' ', 'سال']],
  [`پس ${isolated('۳x ≤ ۱۰')}`, 'rtl', ['۳', 'x ≤ ', '۰۱', ' ', 'پس']],
  ['(سلام)', 'rtl', [')سلام(']],
  ['چراغ 🔴 🟢', 'rtl', ['🟢', ' ', '🔴', ' ', 'چراغ']],
  [`زبان ${isolated('C++')}`, 'rtl', ['C++', ' ', 'زبان']],
  ['})', 'ltr', ['})']],
  ['})', 'rtl', ['({']],
] as const)('%s, %s, stands on the page as %j', (text, direction, written) => {
  const [line] = lay(text, direction, 100)
  expect(line!.map(toWritten)).toEqual(written)
})

it.each([
  ['one two three', 8, ['one two', 'three']],
  ['  indented', 20, ['  indented']],
  ['Tea\t12\t30', 20, ['Tea  12  30']],
  ['a\nb', 20, ['a', 'b']],
  ['see abcdefghijkl', 5, ['see a', 'bcdef', 'ghijk', 'l']],
  ['猫です。犬', 3, ['猫で', 'す。犬']],
])('%j breaks in a width of %i', (text, width, lines) => {
  expect(lay(text, 'ltr', width).map((runs) => runs.map((run) => run.text).join(''))).toEqual(lines)
})
