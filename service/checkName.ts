import { ServiceError } from './route'

/** The trimmed name of something that people name, or a refusal that its form can show. */
export function checkName(given: unknown, limit = 100, code = 'NAME_INVALID') {
  const name = typeof given === 'string' ? given.trim() : ''
  if (name && name.length <= limit) return name
  throw new ServiceError(422, code, [{ property: 'name', message: code }])
}
