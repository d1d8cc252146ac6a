import { z } from 'zod'
import { trimMessage } from '../api/trimMessage'
import { ServiceError } from './route'

const LONGEST_QUESTION = 20_480
const LONGEST_NAME = 100
const LONGEST_ADDRESS = 254

export const isName = (given: unknown, limit = LONGEST_NAME): given is string =>
  typeof given === 'string' && given.trim() !== '' && given.trim().length <= limit && !given.includes('\0')

/** Checks the length first, since the pattern could take seconds for a long text. */
export const isEmailAddress = (given: string) =>
  given.length <= LONGEST_ADDRESS && z.email().safeParse(given).success

/** Trims and validates a name. Throws an error that the form can show. */
export function checkName(given: unknown, limit = LONGEST_NAME, code = 'NAME_INVALID') {
  if (isName(given, limit)) return given.trim()
  throw new ServiceError(422, code, [{ property: 'name', message: code }])
}

export function checkEmailAddress(given: unknown) {
  const address = typeof given === 'string' ? given.trim() : ''
  if (isEmailAddress(address)) return address
  throw new ServiceError(422, 'EMAIL_INVALID', [{ property: 'email', message: 'EMAIL_INVALID' }])
}

export function checkThat<Checked>(given: unknown, isValid: (given: unknown) => given is Checked) {
  if (isValid(given)) return given
  throw new ServiceError(422, 'INVALID_INPUTS')
}

export function checkShape<Checked>(given: unknown, shape: z.ZodType<Checked>) {
  const result = shape.safeParse(given)
  if (result.success) return result.data
  if (result.error.issues.every(({ code }) => code === 'too_big'))
    throw new ServiceError(422, 'TEXT_TOO_LONG')
  throw new ServiceError(422, 'INVALID_INPUTS')
}

export function checkContent(given: unknown) {
  const content = typeof given === 'string' ? trimMessage(given) : ''
  if (!content) throw new ServiceError(422, 'MESSAGE_EMPTY')
  if (content.length > LONGEST_QUESTION) throw new ServiceError(422, 'MESSAGE_TOO_LONG')
  return content
}

export function checkTexts(given: unknown): string[] {
  if (Array.isArray(given) && given.every((text) => typeof text === 'string' && text)) return given
  throw new ServiceError(422, 'INVALID_INPUTS')
}

export function checkOneOf<Choice extends string>(given: unknown, ...choices: Choice[]): Choice {
  const chosen = choices.find((choice) => choice === given)
  if (chosen) return chosen
  throw new ServiceError(422, 'INVALID_INPUTS')
}

/** Undefined stays undefined. */
export const ifGiven = <Given, Checked>(given: Given | undefined, check: (given: Given) => Checked) =>
  given === undefined ? undefined : check(given)
