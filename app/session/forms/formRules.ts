import { translate } from '@/foundation/i18n/i18n'
import { isPasswordTooLong, isPasswordTooShort } from './validation'

const EMAIL_ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@.]+$/

export const emailRule = (email: string) =>
  EMAIL_ADDRESS.test(email.trim()) ? undefined : translate('invalid-email')

export function newPasswordRule(password: string) {
  if (isPasswordTooShort(password)) return translate('password-must-be-at-least-eight-characters')
  return isPasswordTooLong(password) ? translate('password-must-be-at-most-64-characters') : undefined
}

export const confirmationRule = (confirmation: string, { password }: { password: string }) =>
  confirmation === password ? undefined : translate('passwords-do-not-match')
