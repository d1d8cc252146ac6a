const KEPT_CALLS = 500

/** Browsers repeat a call by themselves when its connection breaks: nothing may be done twice by that. */
export function createRepeatGuard() {
  const answers = new Map<string, Promise<unknown>>()
  return (uid: string, { headers }: Request, work: () => unknown) => {
    const key = headers.get('idempotency-key')
    if (!key) return work()
    const call = `${uid} ${key}`
    if (!answers.has(call)) {
      const answer = Promise.resolve(work())
      answers.set(call, answer)
      // A refused call has done nothing, and may succeed when it is sent again.
      answer.catch(() => answers.delete(call))
      if (answers.size > KEPT_CALLS) answers.delete(answers.keys().next().value!)
    }
    return answers.get(call)
  }
}
