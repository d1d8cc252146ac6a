import { type FunctionalComponent, h, type VNodeArrayChildren } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import { languageOf } from './languageOf'
import { withWordBreaks } from './longWords'
import { splitLine, splitWhole, type TextRun } from './splitRuns'
import { textDirection } from './textDirection'

interface TextProps {
  text?: string | null
}

/** A short user-written text, such as a name or title, in its own direction. */
export const MixedText: FunctionalComponent<TextProps & { as?: string }> = ({ text, as = 'bdi' }) => {
  const around = interfaceDirection()
  const dir = textDirection(text ?? '', around) ?? around
  return h(as, { dir, lang: languageOf(dir) }, splitWhole(text ?? '', dir).flatMap(renderRun))
}
MixedText.props = ['text', 'as']

/** A longer text in which each line has its own direction. For elements with `unicode-bidi: plaintext`. */
export const MixedLines: FunctionalComponent<TextProps> = ({ text }) => {
  const around = interfaceDirection()
  return (text ?? '').split(/(?=\n)/).flatMap((line) => splitLine(line, around).flatMap(renderRun))
}
MixedLines.props = ['text']

const interfaceDirection = () => useLocale().locale.value.dir

const renderRun = (run: TextRun): VNodeArrayChildren =>
  run.class ? [h('span', { class: run.class }, withWordBreaks(run.text))] : withWordBreaks(run.text)
