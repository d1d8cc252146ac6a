export class AuthControllerError extends Error {
  override name = 'AuthControllerError'
  readonly code: string
  readonly status?: number

  constructor(code: string, message: string, options: { status?: number; cause?: unknown } = {}) {
    super(message, { cause: options.cause })
    this.code = code
    this.status = options.status
  }
}

export class AuthSessionExpiredError extends AuthControllerError {
  constructor(cause?: unknown) {
    super('AUTH_SESSION_EXPIRED', 'Your authentication session has expired.', { status: 401, cause })
  }
}

const OUT_OF_STEP = 'The API rejected a fresh access token while the authentication session is still active.'

export class AuthSynchronizationError extends AuthControllerError {
  constructor(cause?: unknown, message = OUT_OF_STEP) {
    super('AUTH_SYNCHRONIZATION_ERROR', message, { status: 401, cause })
  }
}

/** Normalises errors of the auth client. */
export function toAuthControllerError(value: unknown, fallback = 'Authentication failed.') {
  if (value instanceof AuthControllerError) return value
  if (typeof value !== 'object' || value === null) return new AuthControllerError('AUTH_ERROR', fallback)
  const error = value as Partial<Record<'code' | 'statusText' | 'message', string>> & {
    status?: number
    statusCode?: number
  }
  // Gateways may send a number.
  const code = typeof error.code === 'string' && error.code
  return new AuthControllerError(
    code || error.statusText || 'AUTH_ERROR',
    error.message || error.statusText || fallback,
    { status: error.status ?? error.statusCode, cause: value },
  )
}
