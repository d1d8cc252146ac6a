import { toLatinDigits } from '@/foundation/i18n/toLatinDigits'

export const readCode = (text: string) => toLatinDigits(text).replace(/\D/g, '')
