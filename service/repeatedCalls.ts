const KEPT_CALLS = 100

/** Browsers repeat a call by themselves when its connection breaks: no question may be asked twice by that. */
export function createRepeatGuard() {
  const answers = new Map<string, unknown>()
  return async (uid: string, { url }: Request, body: unknown, work: () => unknown) => {
    if (typeof (body as { trackingId?: unknown }).trackingId !== 'string') return work()
    const call = JSON.stringify([uid, url, body])
    if (!answers.has(call)) {
      answers.set(call, work())
      if (answers.size > KEPT_CALLS) answers.delete(answers.keys().next().value!)
    }
    return answers.get(call)
  }
}
