import type { AnyOperation, Operation, RequestParts } from '../api/operation'
import type { RunningAnswer } from './answers/runAnswer'
import type { Outbox } from './auth/outbox'
import type { Realtime } from './realtime'
import type { Store } from './store'

export interface ServiceUser {
  uid: string
  name: string
  email: string
  /** Set for requests with an access token. */
  sessionId?: string
}

export interface Services {
  store: Store
  realtime: Realtime
  outbox: Outbox
  /** Where the service is reached. */
  origin: string
  /** The only origins that may call with cookies and that links may lead to. */
  appOrigins: string[]
  /** The person behind an access token, or null. */
  identify: (token: unknown) => Promise<ServiceUser | null>
  /** Answers that are being written, by conversation. */
  answers: Map<string, RunningAnswer>
  /** Factor for the delays of scripted answers. Lower in tests. */
  pace: number
}

type Handler<Parts extends RequestParts, Result> = (
  call: Services & {
    user: ServiceUser
    params: Parts extends { params: infer Params } ? Params : Record<string, string>
    /** As text: it comes from the address. */
    query: Record<string, string>
    body: Parts extends { body: infer Body } ? Body : undefined
    form: Parts extends { form: infer Form } ? Form : undefined
    request: Request
  },
) => Result | Promise<Result>

export interface Route {
  operation: AnyOperation
  /** Needs no sign-in. */
  open?: boolean
  // biome-ignore lint/suspicious/noExplicitAny: `route` has checked the handler against its operation
  handle: Handler<any, any>
}

/**
 * The handler of one operation of the contract. Files in `routes/` export lists of them. Without an `await`,
 * all that it writes is one transaction.
 */
export function route<Args extends unknown[], Parts extends RequestParts, Result>(
  operation: Operation<Args, Parts, Result>,
  handle: Handler<Parts, Result extends Blob ? Response : Result>,
  options: { open?: boolean } = {},
): Route {
  return { operation, handle, ...options }
}

export class ServiceError extends Error {
  readonly status: number
  readonly code: string
  readonly formValidation?: { property: string; message: string }[]

  constructor(status: number, code: string, formValidation?: { property: string; message: string }[]) {
    super(code)
    this.status = status
    this.code = code
    this.formValidation = formValidation
  }
}

/** 50 ms after what a call changes is stored: usually after the response. */
export const afterResponse = (store: Store, tell: () => void) =>
  store.afterCommit(() => setTimeout(tell, 50).unref())
