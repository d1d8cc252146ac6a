import type { Check } from './checks'

/** Parts of an HTTP request. */
export interface RequestParts {
  params?: Record<string, string>
  query?: Record<string, string | number | undefined>
  body?: unknown
  /** Sent as a multipart form. */
  form?: Record<string, Blob>
}

interface Options {
  /** How the response is read. Default: JSON. */
  responseType?: 'blob'
  /** True if each call creates a new record. */
  isCreation?: boolean
  /** Sent without token and own headers, so that browsers ask for no permission first. */
  isPublic?: boolean
}

export interface Operation<Args extends unknown[], Parts extends RequestParts, Result> extends Options {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  path: string
  /** Converts arguments to a request. */
  request: (...args: Args) => Parts
  result: Check<Result>
}

// biome-ignore lint/suspicious/noExplicitAny: stands for every operation
export type AnyOperation = Operation<any[], RequestParts, unknown>

/**
 * One operation of the contract, with the schema of its response:
 *   getFolder: operation(folder)('GET', '/folders/:id', (id: string) => ({ params: { id } }))
 */
export function operation<Result = void>(
  result: Check<Result> = () => undefined as Result,
  options: Options = {},
) {
  return <Args extends unknown[], Parts extends RequestParts>(
    method: Operation<Args, Parts, Result>['method'],
    path: string,
    request: (...args: Args) => Parts,
  ): Operation<Args, Parts, Result> => ({ method, path, request, result, ...options })
}
