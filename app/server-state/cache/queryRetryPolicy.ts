import { isClientError } from '@api/ClientError'

const MAX_RETRIES = 2
const PERMANENT_KINDS = ['configuration', 'provider']

/** Tries again after network trouble, server faults and throttling, never after a refusal or a cancelled request. */
export function queryRetryPolicy(retriesMade: number, error: unknown) {
  if (!isObject(error) || error.name === 'AbortError') return false
  if (isClientError(error)) {
    if (PERMANENT_KINDS.includes(error.kind)) return false
    if (error.kind === 'application' && error.status === undefined) return false
  }
  const status = typeof error.status === 'number' ? error.status : error.statusCode
  if (typeof status === 'number' && status >= 400 && status < 500 && status !== 429) return false
  return retriesMade < MAX_RETRIES
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null
