import { createHash } from 'node:crypto'
import { ServiceError } from './route'

interface Repeatable {
  user: { uid: string }
  request: Request
  body: unknown
  form?: unknown
}

/** For each person. */
const KEPT_CALLS = 100

/**
 * Returns the first response for repeated idempotency keys, since browsers retry requests after a
 * connection failure.
 */
export function createRepeatGuard() {
  const people = new Map<string, Map<string, { digest: string; response: Promise<unknown> }>>()

  return async (call: Repeatable, work: () => unknown) => {
    const key = call.request.headers.get('idempotency-key')
    if (!key || call.request.method === 'GET') return work()
    const digest = await digestOf(call)
    const { uid } = call.user
    const kept = people.get(uid) ?? new Map()
    people.set(uid, kept)
    const first = kept.get(key)
    if (first && first.digest !== digest) throw new ServiceError(422, 'INVALID_INPUTS')
    if (first) return first.response
    const response = Promise.resolve(work())
    kept.set(key, { digest, response })
    // Failed calls aren't cached, so that they can be retried.
    response.catch(() => kept.delete(key))
    if (kept.size > KEPT_CALLS) kept.delete(kept.keys().next().value!)
    return response
  }
}

async function digestOf({ request, body, form }: Repeatable) {
  const hash = createHash('sha256').update(`${request.method} ${request.url} ${JSON.stringify(body)}`)
  for (const part of Object.values(form ?? {}))
    hash.update(part instanceof File ? new Uint8Array(await part.arrayBuffer()) : String(part))
  return hash.digest('hex')
}
