import { useLocale } from '@/foundation/i18n/i18n'

/** Sample texts stand beside each other in the two languages that the kit is judged in. */
export function useKitLanguage() {
  const { code, locale } = useLocale()
  return {
    say: (persian: string, english: string) => (code.value === 'fa' ? persian : english),
    count: (amount: number) => amount.toLocaleString(locale.value.language),
  }
}
