const KEPT_CALLS = 500

/** Browsers repeat a call by themselves when its connection breaks: nothing may be done twice by that. */
export function createRepeatGuard() {
  const answers = new Map<string, unknown>()
  return (uid: string, { headers }: Request, work: () => unknown) => {
    const key = headers.get('idempotency-key')
    if (!key) return work()
    const call = `${uid} ${key}`
    if (!answers.has(call)) {
      answers.set(call, work())
      if (answers.size > KEPT_CALLS) answers.delete(answers.keys().next().value!)
    }
    return answers.get(call)
  }
}
