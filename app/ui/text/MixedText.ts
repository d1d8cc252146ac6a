import { type FunctionalComponent, h, type VNodeArrayChildren } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import { languageOf } from './languageOf'
import { withWordBreaks } from './longWords'
import { splitLine, splitWhole, type TextRun } from './splitRuns'
import { RIGHT_TO_LEFT, textDirection } from './textDirection'

/** Numbers, which run left to right in every script, and letters. */
const LEFT_TO_RIGHT = /[\p{Nd}\p{Lu}\p{Ll}\u3000-\ud7ff]/u
/** Without an end, these turn around what the app says after a name. An isolate that ends stays. */
const OPEN_CONTROLS = /([\u2066-\u2068][^\u2066-\u2069]*\u2069)|[\u202a-\u202e\u2066-\u2069]/g
/** Shorter texts are never cut. */
const ALWAYS_FITS = 12

interface TextProps {
  text?: string | null
}

/** A short user-written text, such as a name or title, in its own direction. */
export const MixedText: FunctionalComponent<TextProps & { as?: string }> = (props) => {
  const text = (props.text ?? '').replace(OPEN_CONTROLS, '$1')
  const around = interfaceDirection()
  const dir = textDirection(text, around) ?? around
  const content = splitWhole(text, dir).flatMap(renderRun)
  const isMixed = text.length > ALWAYS_FITS && (dir === 'rtl' ? LEFT_TO_RIGHT : RIGHT_TO_LEFT).test(text)
  const attributes = {
    dir,
    lang: languageOf(dir),
    class: isMixed && ['mixed', { 'mixed-foreign': dir !== around }],
  }
  return h(props.as ?? 'bdi', attributes, isMixed ? [h('span', content)] : content)
}
MixedText.props = ['text', 'as']

/**
 * A longer text in which each line has its own direction, or else that of the text. For elements with
 * `unicode-bidi: plaintext`.
 */
export const MixedLines: FunctionalComponent<TextProps> = ({ text }) => {
  const around = textDirection(text ?? '', interfaceDirection()) ?? interfaceDirection()
  return (text ?? '').split(/(?=\n)/).flatMap((line) => splitLine(line, around).flatMap(renderRun))
}
MixedLines.props = ['text']

const interfaceDirection = () => useLocale().locale.value.dir

const renderRun = (run: TextRun): VNodeArrayChildren =>
  run.class ? [h('span', { class: run.class }, withWordBreaks(run.text))] : withWordBreaks(run.text)
