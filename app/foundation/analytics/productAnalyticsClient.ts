import { createCallQueue } from './callQueue'

export type EventProperties = Record<string, unknown>

export interface ProductAnalytics {
  capture(event: string, properties?: EventProperties): void
}

const queue = createCallQueue<ProductAnalytics>()

/** Never throws and never waits: calls are queued until the library has loaded, which needs a project key. */
export const productAnalyticsClient = {
  capture(event: string, properties?: EventProperties) {
    queue.run((library) => library.capture(event, properties))
  },
}

export const connectProductAnalytics = queue.connect
