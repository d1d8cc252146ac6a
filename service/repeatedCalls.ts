const KEPT_CALLS = 500

/**
 * Returns the first response for repeated idempotency keys, since browsers retry requests after a
 * connection failure.
 */
export function createRepeatGuard() {
  const answers = new Map<string, Promise<unknown>>()
  return (uid: string, { headers }: Request, work: () => unknown) => {
    const key = headers.get('idempotency-key')
    if (!key) return work()
    const call = `${uid} ${key}`
    if (!answers.has(call)) {
      const answer = Promise.resolve(work())
      answers.set(call, answer)
      // Failed calls aren't cached, so that they can be retried.
      answer.catch(() => answers.delete(call))
      if (answers.size > KEPT_CALLS) answers.delete(answers.keys().next().value!)
    }
    return answers.get(call)
  }
}
