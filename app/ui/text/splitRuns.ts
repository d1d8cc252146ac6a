import './runs.css'
import { splitRuns, type TextRun } from './keptRuns'
import { type Direction, RIGHT_TO_LEFT, textDirection } from './textDirection'

export { splitRuns, type TextRun }

/**
 * The runs of a line in a text whose lines have their own directions (`unicode-bidi: plaintext`). Browsers go by the
 * first letter, which in Persian is often that of a Latin name.
 */
export function splitLine(line: string, around: Direction): TextRun[] {
  const direction = textDirection(line, around)
  const runs: TextRun[] = direction ? splitRuns(line, direction) : [{ text: line }]
  const letter = /\p{L}/u.exec(line)?.[0]
  if (!letter || direction === (RIGHT_TO_LEFT.test(letter) ? 'rtl' : 'ltr')) return runs
  const first = runs.findIndex(({ text }) => text.includes(letter))
  const { text, class: kind = '' } = runs[first]!
  const start = kind ? 0 : text.indexOf(letter)
  const turned = { text: text.slice(start), class: `${kind} starts-${direction}`.trim() }
  return [
    ...runs.slice(0, first),
    ...(start ? [{ text: text.slice(0, start) }] : []),
    turned,
    ...runs.slice(first + 1),
  ]
}
