import { APIError } from 'better-auth/api'
import { isEmailAddress, isName } from '../checkInput'

/** Validates a new user's name and address, and drops external images. */
export function checkNewUser<User extends { name: string; email: string }>(user: User) {
  if (!isName(user.name)) {
    throw new APIError('BAD_REQUEST', { code: 'NAME_INVALID', message: 'The name is empty or too long.' })
  }
  if (!isEmailAddress(user.email)) {
    throw new APIError('BAD_REQUEST', { code: 'INVALID_EMAIL', message: 'The address is invalid.' })
  }
  return { ...user, name: user.name.trim(), image: null }
}
