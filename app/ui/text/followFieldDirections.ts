import { useLocale } from '@/foundation/i18n/i18n'
import { textDirection } from './textDirection'

/**
 * Sets the direction of `dir="auto"` fields. By itself the browser goes by the first letter, which in
 * Persian texts is often Latin.
 */
export function followFieldDirections() {
  const { locale } = useLocale()
  for (const type of ['focusin', 'input']) {
    document.addEventListener(type, ({ target: field }) => {
      if (!(field instanceof HTMLInputElement) || field.dir !== 'auto') return
      field.style.direction = textDirection(field.value, locale.value.dir) ?? ''
    })
  }
}
