import { type FunctionalComponent, h, type VNodeArrayChildren } from 'vue'
import { withWordBreaks } from '@/ui/text/longWords'
import { splitCode } from '@/ui/text/splitCode'

/** Code whose Persian and Arabic phrases are elements that run from right to left. */
export const withPhrases = (
  code: string,
  renderText: (text: string) => VNodeArrayChildren,
): VNodeArrayChildren =>
  splitCode(code).flatMap((part) => {
    if (typeof part === 'string') return renderText(part)
    const runs = part.flatMap(({ text, class: kind }) =>
      kind ? [h('span', { class: kind }, renderText(text))] : renderText(text),
    )
    return [h('span', { dir: 'rtl' }, runs)]
  })

/** Code without colours. */
export const PlainCode: FunctionalComponent<{ code: string }> = ({ code }) =>
  h('code', { dir: 'ltr', translate: 'no' }, withPhrases(code, withWordBreaks))
PlainCode.props = ['code']
