import type { TextRun } from './splitRuns'

const LTR_MARK = '\u200e'
/** Numbers after it are ordered as after a Persian or Arabic word. */
const RTL_MARK = '\u061c'

/** The text with invisible marks around its runs, for where there are no elements and styles that keep their order. */
export const markRuns = (runs: TextRun[]) =>
  runs
    .map(({ text, class: kind }) => {
      if (!kind) return text
      if (kind === 'rtl-arrow') return text === '→' ? '←' : '⇐'
      if (kind === 'rtl-run') return `${RTL_MARK}${text}${RTL_MARK}`
      // Groups of Arabic digits need more than a mark.
      const run = kind.includes('arabic') ? `\u202d${text}\u202c` : text
      if (kind.includes('isolated')) return `\u2066${run}\u2069`
      return `${LTR_MARK}${run}${LTR_MARK}`
    })
    .join('')
