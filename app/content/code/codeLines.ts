import type { CodeRun } from './highlightWorker'

export interface CodeLine {
  text: string
  runs: readonly CodeRun[]
}

/** Unchanged lines stay the same objects. A line that grew keeps its colours. */
export function updateLines(before: readonly CodeLine[], code: string): CodeLine[] {
  return code.split('\n').map((text, index) => {
    const known = before[index]
    if (known?.text === text) return known
    return { text, runs: known ? extendRuns(known, text) : plainRuns(text) }
  })
}

/** Applies colours to lines that haven't changed since the request. */
export function colorLines(
  before: readonly CodeLine[],
  from: number,
  colored: readonly CodeRun[][],
): CodeLine[] {
  const lines = [...before]
  colored.forEach((runs, index) => {
    const line = lines[from + index]
    if (!line) return
    const text = runs.map((run) => run.text).join('')
    if (line.text.startsWith(text))
      lines[from + index] = { text: line.text, runs: extendRuns({ text, runs }, line.text) }
  })
  return lines
}

function extendRuns({ text: before, runs }: CodeLine, text: string): readonly CodeRun[] {
  if (!text.startsWith(before)) return plainRuns(text)
  return text === before ? runs : [...runs, ...plainRuns(text.slice(before.length))]
}

const plainRuns = (text: string): CodeRun[] => (text ? [{ text }] : [])
