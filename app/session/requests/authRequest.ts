import { AuthControllerError } from './authErrors'

export const ANSWER_TIMEOUT_MS = 20_000

interface AuthResponse<T> {
  data: T | null
  error: unknown
}

/** Calls the auth client. Returns its data or throws an `AuthControllerError`. */
export async function authRequest<T>(
  send: (signal: AbortSignal) => Promise<AuthResponse<T>>,
  left?: AbortSignal,
) {
  const timeout = AbortSignal.timeout(ANSWER_TIMEOUT_MS)
  let response: AuthResponse<T>
  try {
    response = await send(left ? AbortSignal.any([timeout, left]) : timeout)
  } catch (cause) {
    if (left?.aborted) throw cause
    throw new AuthControllerError('NO_ANSWER', 'The service did not answer.', { cause })
  }
  if (response.error) throw response.error
  if (!(response.data instanceof Object))
    throw new AuthControllerError('NO_ANSWER', 'Something other than the service has answered.')
  return response.data
}
