import { ServiceError } from './route'

const LONGEST_QUESTION = 20_480

export function checkContent(given: unknown) {
  const content = typeof given === 'string' ? given.trim() : ''
  if (!content) throw new ServiceError(422, 'MESSAGE_EMPTY')
  if (content.length > LONGEST_QUESTION) throw new ServiceError(422, 'MESSAGE_TOO_LONG')
  return content
}

/** The first words of the question, without what steers the samples. */
export function titleFrom(question: string) {
  const text = question.replace(/demo:\w+/g, '').trim() || question
  const line = text.split('\n')[0]!.trim()
  return line.length <= 60 ? line : `${line.slice(0, 60).replace(/\s+\S*$/, '')}…`
}
