import { useMemoize } from '@vueuse/core'
import { markRuns } from '@/ui/text/markRuns'
import { splitWhole } from '@/ui/text/splitRuns'
import { textDirection } from '@/ui/text/textDirection'
import type { BrainViewNode } from '../graphView'
import type { BrainGraphTuning } from '../tuning'
import { brainLabelFontSize } from './labelSizes'
import { type BrainLabelForm, brainLabelForms, wrapBrainLabel } from './wrapLabel'

export interface LabelText {
  font: string
  direction: 'ltr' | 'rtl'
  lineHeight: number
  forms: BrainLabelForm[]
  /** The wider form for the hovered or selected node. */
  focusForm: BrainLabelForm
}

export type Typesetter = (node: Pick<BrainViewNode, 'title' | 'weight'>) => LabelText

/** Arabic script looks smaller than Latin at the same size, and its dots need room between the lines. */
const ARABIC_SCRIPT = { extraSize: 1, extraLine: 0.15 }

let measuring: CanvasRenderingContext2D | null | undefined

/** Measures and caches titles. Create a new one when the font changes. */
export function createTypesetter(fontFamily: string, tuning: BrainGraphTuning): Typesetter {
  const cache = new Map<string, LabelText>()

  return ({ title, weight }) => {
    const key = `${weight}|${title}`
    if (!cache.has(key)) cache.set(key, typeset(title, weight))
    return cache.get(key)!
  }

  function typeset(title: string, weight: number): LabelText {
    const direction = textDirection(title) ?? 'ltr'
    const { extraSize, extraLine } = direction === 'rtl' ? ARABIC_SCRIPT : { extraSize: 0, extraLine: 0 }
    const text = direction === 'rtl' ? toCanvasText(title) : title
    const size = brainLabelFontSize(weight, tuning) + extraSize
    const font = `${weight > 0.4 ? 600 : 500} ${size}px ${fontFamily}`

    measuring ??= document.createElement('canvas').getContext('2d')
    if (measuring) Object.assign(measuring, { font, direction })
    // The forms of one title try the same pieces of it again and again.
    const measure = useMemoize(
      (text: string) => measuring?.measureText(text).width ?? text.length * size * 0.55,
    )
    return {
      font,
      direction,
      lineHeight: size * (tuning.labelLine + extraLine),
      forms: brainLabelForms(measure, text, tuning),
      focusForm: wrapBrainLabel(measure, text, tuning.focusLabelMax, tuning.labelMaxLines),
    }
  }
}

/** Bidi isolation needs control characters here, and a number on two lines would read in the wrong order. */
export const toCanvasText = (title: string) =>
  markRuns(
    splitWhole(title).map((run) => (run.class ? { ...run, text: run.text.replaceAll(' ', '\u00a0') } : run)),
  )
