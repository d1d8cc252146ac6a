import { translate } from '@/foundation/i18n/i18n'
import { isPasswordTooLong, isPasswordTooShort } from './validation'

/** Printable ASCII without spaces. */
const EMAIL_ADDRESS = /^[!-?A-~]+@[!-?A-~]+\.[!-\-/-?A-~]+$/

export const isEmailAddress = (text: string) => EMAIL_ADDRESS.test(text)

export const emailRule = (email: string) =>
  isEmailAddress(email.trim()) ? undefined : translate('invalid-email')

export function newPasswordRule(password: string) {
  if (isPasswordTooShort(password)) return translate('password-must-be-at-least-eight-characters')
  return isPasswordTooLong(password) ? translate('password-must-be-at-most-64-characters') : undefined
}

export const confirmationRule = (confirmation: string, { password }: { password: string }) =>
  confirmation === password ? undefined : translate('passwords-do-not-match')
