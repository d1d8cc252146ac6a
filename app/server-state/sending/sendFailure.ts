import { isClientError, mayHaveWorked } from '@api/ClientError'

export interface SendFailure {
  /** `rejected`: the server didn't store the message. `unknown`: it may have. */
  kind: 'rejected' | 'unknown'
  code: 'request-error' | 'conversation-busy' | 'network' | 'timeout' | 'server-error' | 'ack-timeout'
  /** Not translated yet. */
  message: string | null
}

/** A 503 with this code is a refusal, not an outage. */
const SERVICE_REJECTION = 'MODEL_NOT_AVAILABLE'

export function classifySendError(error: unknown): SendFailure {
  const message = messageOf(error)
  const unknown = (code: SendFailure['code'], text: string | null = null): SendFailure => ({
    kind: 'unknown',
    code,
    message: text,
  })
  // An expired session is told by an error of its own.
  if (!isClientError(error))
    return { kind: mayHaveWorked(error) ? 'unknown' : 'rejected', code: 'request-error', message }
  const { kind, status } = error
  const codes = [error.code, message]
  const answered = kind === 'application' || kind === 'http'
  const refused =
    answered &&
    status !== undefined &&
    ((status >= 400 && status < 500 && status !== 408) ||
      (status === 503 && codes.includes(SERVICE_REJECTION)))
  if (refused && codes.includes('CONVERSATION_IS_BUSY'))
    return { kind: 'rejected', code: 'conversation-busy', message }
  if (kind === 'configuration' || kind === 'provider' || refused) {
    return { kind: 'rejected', code: 'request-error', message }
  }
  if (kind === 'network')
    return { ...unknown('network'), kind: message === 'network' ? 'rejected' : 'unknown' }
  if (status === 408 || status === 504) return unknown('timeout')
  if (status !== undefined && status >= 500) return unknown('server-error')
  return unknown('request-error', message)
}

function messageOf(error: unknown): string | null {
  const message = (error as { message?: unknown } | null | undefined)?.message
  return typeof message === 'string' && message !== '' ? message : null
}
