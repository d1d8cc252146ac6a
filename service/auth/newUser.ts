import { APIError } from 'better-auth/api'
import { isEmailAddress, isName } from '../checkInput'

/** What may be stored of a sign-up: a name and an address of sane length, and no outside picture. */
export function checkNewUser<User extends { name: string; email: string }>(user: User) {
  if (!isName(user.name)) {
    throw new APIError('BAD_REQUEST', { code: 'NAME_INVALID', message: 'The name is empty or too long.' })
  }
  if (!isEmailAddress(user.email)) {
    throw new APIError('BAD_REQUEST', { code: 'INVALID_EMAIL', message: 'The address is invalid.' })
  }
  return { ...user, name: user.name.trim(), image: null }
}
