import { splitRuns } from '../../../app/ui/text/keptRuns'
import type { Direction } from '../../../app/ui/text/textDirection'

const LTR_MARK = '\u200e'
const RTL_MARK = '\u200f'

/** Puts invisible marks around what runs against the direction of the text, as the app's styles do. */
export const markRuns = (text: string, direction?: Direction) =>
  splitRuns(text, direction)
    .map(({ text, class: kind }) => {
      if (!kind) return text
      if (kind === 'rtl-run') return `${RTL_MARK}${text}${RTL_MARK}`
      // Groups of Arabic digits need more than a mark.
      const run = kind.includes('arabic') ? `\u202d${text}\u202c` : text
      return `${LTR_MARK}${run}${LTR_MARK}${kind.includes('in-list') ? RTL_MARK : ''}`
    })
    .join('')
