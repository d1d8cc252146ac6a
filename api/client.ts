import { ClientError } from './ClientError'
import { listOf, optional, optionalText, or, readLeniently, record, text } from './checks'
import type { AnyOperation, Operation, RequestParts } from './operation'
import { operations } from './operations'
import type { RecordKind } from './records'

export interface ClientOptions {
  /** Without a slash at the end. */
  baseUrl: string
  withCredentials: boolean
  /** Whether the API honours `idempotency-key`. Otherwise none is sent, and no creation repeated. Default: true. */
  knowsRepeats?: boolean
  /** The signed-in person's id, or ''. A call is aborted rather than sent or answered as somebody else. */
  getCaller?: () => string
  getHeaders: () => Record<string, string>
  getAccessToken: (options: { forceRefresh: boolean }) => Promise<string | null>
  /** Called with a 401 that persists with a fresh token. Always throws. */
  onUnauthorized: (error: ClientError) => Promise<never>
  /** Called after each call that may have changed records, or was refused because they have changed. */
  onChange?: (kinds: readonly RecordKind[]) => void
}

export interface CallOptions {
  signal?: AbortSignal
  headers?: Record<string, string>
}

type Call<T> =
  T extends Operation<infer Args, RequestParts, infer Result>
    ? (...args: [...Args, options?: CallOptions]) => Promise<Result>
    : never

export type OmbrixClient = { [Name in keyof typeof operations]: Call<(typeof operations)[Name]> }

/** The typed client for the HTTP API. */
export function createOmbrixClient(options: ClientOptions): OmbrixClient {
  const unanswered: Unanswered = new Map()
  const calls = Object.entries(operations).map(([name, operation]) => [
    name,
    createCall(operation, options, unanswered),
  ])
  return Object.fromEntries(calls)
}

/** How long an idempotency key is reused after a lost response. */
const ASKED_AGAIN_MS = 5 * 60_000
const RETRY_DELAY_MS = 1_000

/** The idempotency keys of creations that got no response, by request. */
type Unanswered = Map<string, { key: string; until: number }>

function createCall(operation: AnyOperation, client: ClientOptions, unanswered: Unanswered) {
  /** Reuses the key of a creation that got no response, so that a retry doesn't create a duplicate. */
  function keyFor(request: string, { form }: RequestParts) {
    // Two files can't be told apart here.
    if (form) return crypto.randomUUID()
    const kept = unanswered.get(request)
    const key = kept && kept.until > Date.now() ? kept.key : crypto.randomUUID()
    if (operation.isCreation) unanswered.set(request, { key, until: Date.now() + ASKED_AGAIN_MS })
    return key
  }

  return async (...args: unknown[]) => {
    const callOptions =
      args.length > operation.request.length ? (args.pop() as CallOptions | undefined) : undefined
    const parts = operation.request(...args)
    const request = `${operation.path} ${JSON.stringify(parts)}`
    // Browsers retry requests, even POST, after a connection failure. The key prevents duplicates.
    const hasKey = operation.method !== 'GET' && client.knowsRepeats !== false
    const key = hasKey && { 'idempotency-key': keyFor(request, parts) }
    const options = { ...callOptions, headers: { ...key, ...callOptions?.headers } }
    const caller = operation.isPublic ? undefined : client.getCaller?.()

    async function perform() {
      const send = async (forceRefresh: boolean) => {
        const token = operation.isPublic ? null : await client.getAccessToken({ forceRefresh })
        checkCaller(caller, client.getCaller?.())
        return fetchResponse(operation, parts, client, options, token)
      }

      let response = await send(false)
      if (response.status === 401) response = await send(true)
      const result = response.ok ? await readResponse(operation, response, callOptions?.signal) : undefined
      if (response.status < 500) unanswered.delete(request)
      // What a lost response had created may be what is gone now.
      if (operation.method === 'DELETE') unanswered.clear()
      if (response.ok) return result
      const error = await readError(response)
      if (response.status === 401) return client.onUnauthorized(error)
      throw error
    }

    return perform()
      .catch(async (error) => {
        const isRetried =
          operation.isCreation && client.knowsRepeats !== false && error.message === 'no-response'
        if (!isRetried) throw error
        await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS))
        // A second call that was never sent tells nothing about the first.
        return perform().catch((later) => {
          throw later.message === 'network' ? error : later
        })
      })
      .finally(() => {
        if (operation.changes.length) client.onChange?.(operation.changes)
        checkCaller(caller, client.getCaller?.() || caller)
      })
  }
}

/** Throws an `AbortError` if the person who began the work isn't the one who is signed in. */
export function checkCaller(caller: string | undefined, present: string | undefined) {
  if (caller && caller !== present) throw new DOMException('The caller has signed out.', 'AbortError')
}

async function fetchResponse(
  { method, path, isPublic }: AnyOperation,
  { params = {}, query = {}, body, form }: RequestParts,
  { baseUrl, withCredentials, getHeaders }: ClientOptions,
  { signal, headers }: CallOptions = {},
  token: string | null,
) {
  const url = new URL(baseUrl + path.replace(/:(\w+)/g, (_, name) => encodeURIComponent(params[name] ?? '')))
  for (const [name, value] of Object.entries(query)) {
    if (value !== undefined) url.searchParams.set(name, String(value))
  }
  const formData = form && new FormData()
  for (const [name, file] of Object.entries(form ?? {})) formData?.append(name, file)
  // Asked first, since a change may arrive just before the connection is lost.
  const wasOffline = globalThis.navigator?.onLine === false
  try {
    return await fetch(url, {
      method,
      signal,
      credentials: withCredentials ? 'include' : 'same-origin',
      // Offline, Firefox answers from its cache, however old the response is.
      cache: 'no-store',
      headers: {
        ...(isPublic ? {} : getHeaders()),
        ...(token ? { authorization: `Bearer ${token}` } : {}),
        ...(body === undefined ? {} : { 'content-type': 'application/json' }),
        ...headers,
      },
      body: formData ?? (body === undefined ? undefined : JSON.stringify(body)),
    })
  } catch (error) {
    if (signal?.aborted) throw error
    throw connectionError(method, error, wasOffline)
  }
}

/** A change may have been applied, unless it was never sent. */
const connectionError = (method: AnyOperation['method'], cause: unknown, wasOffline = false) =>
  new ClientError('network', method === 'GET' || wasOffline ? 'network' : 'no-response', { cause })

async function readResponse(
  { method, path, responseType, result }: AnyOperation,
  response: Response,
  signal?: AbortSignal,
) {
  try {
    const body = responseType === 'blob' ? await response.blob() : parseBody(await response.text())
    return readLeniently(result, body, `${method} ${path}`)
  } catch (error) {
    if (signal?.aborted) throw error
    if (!(error instanceof SyntaxError)) throw connectionError(method, error)
    throw new ClientError('application', 'unreadable-response', { cause: error })
  }
}

const parseBody = (text: string): unknown => (text === '' ? undefined : JSON.parse(text))

const serviceError = or(
  record<Partial<Pick<ClientError, 'message' | 'code' | 'formValidation'>>>({
    message: optionalText,
    code: optionalText,
    formValidation: optional(listOf(record({ property: text, message: text }))),
  }),
  {},
)

async function readError(response: Response) {
  const { status } = response
  const body = await response.json().catch(() => ({}))
  const { message, ...details } = readLeniently(serviceError, body, `a response with status ${status}`)
  return new ClientError('http', message || `http-${status}`, { status, ...details })
}
