import { type FieldError, isClientError } from '@api/ClientError'

export const BRAIN_ERROR_CODES = [
  'INVALID_INPUTS',
  'BRAIN_NAME_INVALID',
  'BRAIN_DESCRIPTION_INVALID',
  'BRAIN_NAME_ALREADY_EXISTS',
  'BRAIN_NOT_FOUND',
  'BRAIN_CONVERSATION_NOT_FOUND',
] as const

export type BrainErrorCode = (typeof BRAIN_ERROR_CODES)[number]

/** The server sends the code in `code` or in `message`. */
export function brainErrorCode(error: unknown): BrainErrorCode | null {
  if (!isClientError(error) || !['http', 'application'].includes(error.kind)) return null
  const codes: readonly (string | undefined)[] = [error.message, error.code]
  const known = codes.find((code) => BRAIN_ERROR_CODES.some((one) => one === code))
  return (known as BrainErrorCode | undefined) ?? null
}

export function brainFormValidation(error: unknown): FieldError[] {
  return (isClientError(error) && error.formValidation) || []
}

/** Deleted or inaccessible, so a retry is pointless. */
export const isBrainNotFound = (error: unknown) =>
  brainErrorCode(error) === 'BRAIN_NOT_FOUND' ||
  (isClientError(error) && [403, 404].includes(error.status ?? 0))
