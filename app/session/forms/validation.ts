import { AuthControllerError } from '../requests/authErrors'

const PASSWORD_LENGTH = { min: 8, max: 64 }

const invalid = (message: string) => new AuthControllerError('VALIDATION_ERROR', message)

export function requireFilled(values: string[], message: string) {
  if (values.some((value) => !value)) throw invalid(message)
}

export const isPasswordTooShort = (password: string) => password.length < PASSWORD_LENGTH.min
export const isPasswordTooLong = (password: string) => password.length > PASSWORD_LENGTH.max

export function requireNewPassword(password: string, confirmation: string) {
  if (isPasswordTooShort(password) || isPasswordTooLong(password)) {
    throw invalid('Password must be between 8 and 64 characters.')
  }
  if (password !== confirmation) throw invalid('Password confirmation does not match.')
}
