import { translate } from '@/foundation/i18n/i18n'
import { toLatinDigits } from './readCode'
import { isPasswordTooLong, isPasswordTooShort } from './validation'

const EMAIL_ADDRESS = /^[\w!#-'*+\--/=?^`{|}~]+@[\w-]+(\.[\w-]+)+$/

export const isEmailAddress = (text: string) => EMAIL_ADDRESS.test(text)

/**
 * Addresses copied from right-to-left texts contain invisible direction marks. Japanese input methods write a
 * full-width `＠`, which looks right in the field.
 */
export const cleanAddress = (text: string) =>
  toLatinDigits(text.normalize('NFKC'))
    .replace(/\p{Cf}/gu, '')
    .trim()

export const emailRule = (email: string) =>
  isEmailAddress(cleanAddress(email)) ? undefined : translate('invalid-email')

export function newPasswordRule(password: string) {
  if (isPasswordTooShort(password)) return translate('password-must-be-at-least-eight-characters')
  return isPasswordTooLong(password) ? translate('password-must-be-at-most-64-characters') : undefined
}

export const confirmationRule = (confirmation: string, { password }: { password: string }) =>
  confirmation === password ? undefined : translate('passwords-do-not-match')
