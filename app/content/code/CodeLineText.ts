import { type FunctionalComponent, h } from 'vue'
import { withWordBreaks } from '@/ui/text/longWords'
import { takeText } from '@/ui/text/takeText'
import type { CodeLine } from './codeLines'
import { withPhrases } from './withPhrases'

/** A line of code in its colours. */
export const CodeLineText: FunctionalComponent<{ line: CodeLine; isWrapped: boolean }> = ({
  line,
  isWrapped,
}) => {
  const rest = [...line.runs]
  const content = withPhrases(line.text, (part) =>
    takeText(rest, part.length).map(({ text, style }) =>
      h('span', { style }, isWrapped ? withWordBreaks(text) : text),
    ),
  )
  // Firefox copies a line break only after elements that are blocks by name.
  return h('div', { 'data-line': '' }, line.text ? content : [h('br')])
}
CodeLineText.props = ['line', 'isWrapped']
