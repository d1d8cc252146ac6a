export type ClientErrorKind = 'http' | 'application' | 'network' | 'configuration' | 'provider'

export interface FieldError {
  property: string
  message: string
}

/** Thrown by every operation, except for aborted requests. */
export class ClientError extends Error {
  override name = 'ClientError'
  readonly kind: ClientErrorKind
  readonly status?: number
  readonly code?: string
  readonly formValidation?: FieldError[]

  constructor(
    kind: ClientErrorKind,
    message: string,
    details: { status?: number; code?: string; formValidation?: FieldError[]; cause?: unknown } = {},
  ) {
    super(message, { cause: details.cause })
    this.kind = kind
    this.status = details.status
    this.code = details.code
    this.formValidation = details.formValidation
  }
}

export const isClientError = (error: unknown): error is ClientError => error instanceof ClientError

/**
 * Whether a change may have been applied although the request failed: after a lost response or a server
 * error.
 */
export function mayHaveWorked(error: unknown) {
  const { status } = (error ?? {}) as { status?: number }
  return status === undefined || status >= 500
}
