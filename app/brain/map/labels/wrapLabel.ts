import { BRAIN_GRAPH_TUNING } from '../tuning'

export interface BrainLabelForm {
  lines: string[]
  /** Of the widest line, in screen pixels. */
  width: number
  /** False when the text was cut. */
  complete: boolean
}

export type BrainTextMeasure = (text: string) => number

const BRAIN_LABEL_WIDTHS = [132, 84, 52] as const
const ELLIPSIS = '…'

/** The possible forms of a title, from the longest to the shortest. */
export function brainLabelForms(measure: BrainTextMeasure, title: string, tuning = BRAIN_GRAPH_TUNING) {
  const forms: BrainLabelForm[] = []
  const add = (width: number, mostLines: number) => {
    const form = wrapBrainLabel(measure, title, width, mostLines)
    if (!forms.some(({ lines }) => lines.join('\n') === form.lines.join('\n'))) forms.push(form)
  }
  for (let lines = tuning.labelMaxLines; lines > 1; lines--) add(BRAIN_LABEL_WIDTHS[0], lines)
  add(BRAIN_LABEL_WIDTHS[1], 2)
  for (const width of BRAIN_LABEL_WIDTHS) add(width, 1)
  return forms
}

export function wrapBrainLabel(
  measure: BrainTextMeasure,
  text: string,
  width: number,
  mostLines: number,
): BrainLabelForm {
  const lines: string[] = []
  let rest = text.trim().replace(/[^\S\u00a0]+/g, ' ')
  while (lines.length < mostLines - 1 && measure(rest) > width) {
    const line = firstLine(measure, rest, width)
    lines.push(line)
    rest = rest.slice(line.length).trimStart()
  }
  const complete = measure(rest) <= width
  if (!complete) lines.push(ellipsize(measure, rest, width))
  else if (rest || !lines.length) lines.push(rest)
  return { lines, width: Math.max(...lines.map(measure)), complete }
}

/** As many whole words as fit, or else a piece of the first one. */
function firstLine(measure: BrainTextMeasure, text: string, width: number) {
  const fits = (line: string) => measure(line) <= width
  const points = [...text]
  return longestPrefix(text.split(' '), ' ', fits) || longestPrefix(points, '', fits) || points[0]!
}

function ellipsize(measure: BrainTextMeasure, text: string, width: number) {
  const cut = (prefix: string) => prefix.trimEnd() + ELLIPSIS
  const fits = (prefix: string) => measure(cut(prefix)) <= width
  // Whole words read better, most of all in joined scripts, where a cut letter changes its shape.
  const words = longestPrefix(text.split(' '), ' ', fits)
  return cut(measure(words) > width / 2 ? words : longestPrefix([...text], '', fits))
}

function longestPrefix(pieces: string[], glue: string, fits: (prefix: string) => boolean) {
  let low = 0
  let high = pieces.length
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (fits(pieces.slice(0, middle).join(glue))) low = middle
    else high = middle - 1
  }
  return pieces.slice(0, low).join(glue)
}
