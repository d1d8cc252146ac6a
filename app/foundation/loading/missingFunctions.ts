// What the oldest supported browsers lack (see `scripts/oldestBrowsers.ts`).

URL.canParse ??= (url, base) => {
  try {
    return Boolean(new URL(url, base))
  } catch {
    return false
  }
}

AbortSignal.any ??= (signals) => {
  const any = new AbortController()
  for (const signal of signals) {
    const abort = () => any.abort(signal.reason)
    if (signal.aborted) abort()
    else signal.addEventListener('abort', abort, { signal: any.signal })
  }
  return any.signal
}

Element.prototype.checkVisibility ??= function (options) {
  return (
    this.getClientRects().length > 0 &&
    (!options?.visibilityProperty || getComputedStyle(this).visibility === 'visible')
  )
}

export {}
