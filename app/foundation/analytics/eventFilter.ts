import type { EventFilter, EventProperties } from './analyticsVendors'
import { redactSecrets } from './redactSecrets'

interface CapturedException {
  value?: unknown
  mechanism?: { handled?: boolean; synthetic?: boolean }
  stacktrace?: { frames?: unknown[] }
}

const FETCH_FAILURE = /^(load failed|failed to fetch|networkerror when attempting to fetch resource\.?)$/i

/** Adds the brand to every event, redacts URLs, and drops or groups browser noise. */
export function createAnalyticsEventFilter(brandProperties: EventProperties): EventFilter {
  return (event) => {
    if (!event) return event
    const properties = { ...event.properties, ...brandProperties }

    const exceptions = event.event === '$exception' ? properties.$exception_list : undefined
    if (Array.isArray(exceptions) && exceptions.length > 0) {
      if (exceptions.every(isResizeObserverLoop)) return null
      if (exceptions.every(isStacklessFetchFailure))
        properties.$exception_fingerprint ??= 'unhandled-fetch-failure'
    }
    // The library adds the document's title, which may be a conversation's.
    if (event.event === '$pageview') delete properties.title

    const branded = { ...event, properties }
    // Recordings are large and compressed. The recorder redacts them itself.
    return event.event === '$snapshot' ? branded : (redactDeeply(branded) as typeof event)
  }
}

const messageOf = (exception: CapturedException | null) =>
  typeof exception?.value === 'string' ? exception.value.trim() : ''

const isResizeObserverLoop = (exception: CapturedException | null) =>
  /resizeobserver loop/i.test(messageOf(exception))

const isStacklessFetchFailure = (exception: CapturedException | null) =>
  FETCH_FAILURE.test(messageOf(exception)) &&
  exception?.mechanism?.handled === false &&
  exception.mechanism.synthetic === false &&
  !exception.stacktrace?.frames?.length

/** Keys too: heat maps are keyed by address. */
function redactDeeply(value: unknown): unknown {
  if (typeof value === 'string') return redactSecrets(value)
  if (Array.isArray(value)) return value.map(redactDeeply)
  if (typeof value !== 'object' || value === null || value instanceof Date) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [redactSecrets(key), redactDeeply(inner)]),
  )
}
