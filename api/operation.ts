import type { Check } from './checks'
import type { RecordKind } from './records'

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

type ChangingMethod = 'POST' | 'PUT' | 'PATCH' | 'DELETE'

export interface Operation<Args extends unknown[], Parts extends RequestParts, Result> extends Options {
  method: 'GET' | ChangingMethod
  path: string
  /** The kinds of records that a call may change. Whatever is made of them is read again. */
  changes: readonly RecordKind[]
  /** Converts arguments to a request. */
  request: (...args: Args) => Parts
  result: Check<Result>
}

// biome-ignore lint/suspicious/noExplicitAny: stands for every operation
export type AnyOperation = Operation<any[], RequestParts, unknown>

/**
 * An operation that only reads, with the schema of its response:
 *   getFolder: operation(folder)('GET', '/folders/:id', (id: string) => ({ params: { id } }))
 */
export const operation = <Result>(result: Check<Result>, options?: Options) =>
  describe<'GET', Result>([], result, options)

/** An operation that changes records of these kinds. */
export const change = <Result = void>(
  changes: readonly [RecordKind, ...RecordKind[]],
  result: Check<Result> = () => undefined as Result,
  options?: Options,
) => describe<ChangingMethod, Result>(changes, result, options)

const describe =
  <Method extends 'GET' | ChangingMethod, Result>(
    changes: readonly RecordKind[],
    result: Check<Result>,
    options: Options = {},
  ) =>
  <Args extends unknown[], Parts extends RequestParts>(
    method: Method,
    path: string,
    request: (...args: Args) => Parts,
  ): Operation<Args, Parts, Result> => ({ method, path, changes, request, result, ...options })
