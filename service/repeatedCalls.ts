const KEPT_CALLS = 500

/**
 * Returns the first response for repeated idempotency keys, since browsers retry requests after a
 * connection failure.
 */
export function createRepeatGuard() {
  const responses = new Map<string, Promise<unknown>>()
  return (uid: string, { headers }: Request, work: () => unknown) => {
    const key = headers.get('idempotency-key')
    if (!key) return work()
    const call = `${uid} ${key}`
    if (!responses.has(call)) {
      const response = Promise.resolve(work())
      responses.set(call, response)
      // Failed calls aren't cached, so that they can be retried.
      response.catch(() => responses.delete(call))
      if (responses.size > KEPT_CALLS) responses.delete(responses.keys().next().value!)
    }
    return responses.get(call)
  }
}
