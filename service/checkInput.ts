import { trimMessage } from '../api/trimMessage'
import { ServiceError } from './route'

const LONGEST_QUESTION = 20_480

/** The trimmed name of something that people name, or a refusal that its form can show. */
export function checkName(given: unknown, limit = 100, code = 'NAME_INVALID') {
  const name = typeof given === 'string' ? given.trim() : ''
  if (name && name.length <= limit) return name
  throw new ServiceError(422, code, [{ property: 'name', message: code }])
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

/** Leaves out what a change doesn't mention. */
export const ifGiven = <Given, Checked>(given: Given | undefined, check: (given: Given) => Checked) =>
  given === undefined ? undefined : check(given)
