import { splitRuns } from '../../../app/ui/text/keptRuns'

const LTR_MARK = '\u200e'
const RTL_MARK = '\u200f'

/** Puts invisible marks around what runs left to right in a right-to-left text, as the app's styles do. */
export const markRuns = (text: string) =>
  splitRuns(text)
    .map(({ text, class: kind }) => {
      if (!kind) return text
      // Groups of Arabic digits need more than a mark.
      const run = kind.includes('arabic') ? `\u202d${text}\u202c` : text
      return `${LTR_MARK}${run}${LTR_MARK}${kind.includes('in-list') ? RTL_MARK : ''}`
    })
    .join('')
