import { isClientError } from '@api/ClientError'

const MAX_RETRIES = 2
const PERMANENT_KINDS = ['configuration', 'provider']
const TOO_MANY_REQUESTS = 429

/** Tries again at once after network trouble and server faults. Throttled requests have to wait. */
export const queryRetryPolicy = (retriesMade: number, error: unknown) =>
  retriesMade < MAX_RETRIES && isTemporary(error) && statusOf(error) !== TOO_MANY_REQUESTS

/** True for network trouble, server faults and throttling, not for refusals and cancelled requests. */
export function isTemporary(error: unknown) {
  if (!isObject(error) || error.name === 'AbortError') return false
  const status = statusOf(error)
  if (isClientError(error)) {
    if (PERMANENT_KINDS.includes(error.kind)) return false
    if (error.kind === 'application' && status === undefined) return false
  }
  return status === undefined || status < 400 || status >= 500 || status === TOO_MANY_REQUESTS
}

function statusOf(error: unknown) {
  if (!isObject(error)) return undefined
  return [error.status, error.statusCode].find((status) => typeof status === 'number')
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null
