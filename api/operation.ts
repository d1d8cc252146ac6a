/** Parts of an HTTP request. */
export interface RequestParts {
  params?: Record<string, string>
  query?: Record<string, string | number | undefined>
  body?: unknown
  /** Sent as a multipart form. */
  form?: Record<string, Blob>
}

export interface Operation<Args extends unknown[], Parts extends RequestParts, Result> {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  path: string
  /** Converts arguments to a request. */
  request: (...args: Args) => Parts
  /** How the response is read. Default: JSON. */
  responseType?: 'blob'
  /** True if each call creates a new record. */
  isCreation?: boolean
  /** Type only; always undefined. */
  result?: Result
}

// biome-ignore lint/suspicious/noExplicitAny: stands for every operation
export type AnyOperation = Operation<any[], RequestParts, unknown>

/**
 * One operation of the contract:
 *   getFolder: operation<Folder>()('GET', '/folders/:id', (id: string) => ({ params: { id } }))
 */
export function operation<Result>(options: { responseType?: 'blob'; isCreation?: boolean } = {}) {
  return <Args extends unknown[], Parts extends RequestParts>(
    method: Operation<Args, Parts, Result>['method'],
    path: string,
    request: (...args: Args) => Parts,
  ): Operation<Args, Parts, Result> => ({ method, path, request, ...options })
}
