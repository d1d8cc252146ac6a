import { h, type VNodeArrayChildren } from 'vue'
import { splitCode } from '@/ui/text/splitCode'

/** Code whose Persian and Arabic phrases are elements that run from right to left. */
export const withPhrases = (
  code: string,
  renderText: (text: string) => VNodeArrayChildren,
): VNodeArrayChildren =>
  splitCode(code).flatMap((part) => {
    if (typeof part === 'string') return renderText(part)
    const runs = part.map((run) => h('span', { class: run.class }, renderText(run.text)))
    return [h('span', { dir: 'rtl' }, runs)]
  })
