import { useLocale } from '@/foundation/i18n/i18n'
import { textDirection } from './textDirection'

/** By themselves, fields with `dir="auto"` turn left to right for a Persian text that begins with a Latin name. */
export function followFieldDirections() {
  const { locale } = useLocale()
  for (const type of ['focusin', 'input']) {
    document.addEventListener(type, ({ target: field }) => {
      if (!(field instanceof HTMLInputElement) || field.dir !== 'auto') return
      field.style.direction = textDirection(field.value, locale.value.dir) ?? ''
    })
  }
}
